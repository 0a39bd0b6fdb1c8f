import { type Canvas, type FabricObject, IText, type Point, type Textbox, util } from "../model";
import { isLine } from "../objects/line-handles";
import { maskAmong } from "../objects/seen-box";
import { isText } from "../util/kinds";
import { isPlain } from "./text-edit";

/** A double click opens the text that is seen there, also where it has no ink or lies under a handle. */
export const DoubleClickHook = {
  hook(canvas: Canvas) {
    let open: FabricObject | undefined;
    let pressed: Point | undefined;
    canvas.on("mouse:down:before", ({ e, target, viewportPoint }) => {
      pressed = viewportPoint;
      // One that was among several still counts as selected: its first click would open it.
      if (target instanceof IText && target !== canvas.getActiveObject()) target.onDeselect();
      if ((e as MouseEvent).detail === 1) open = canvas.getActiveObjects().find((text) => text instanceof IText && text.isEditing);
    });
    canvas.on("mouse:dblclick", (event) => {
      const { e, target, scenePoint, viewportPoint } = event;
      // A click and a quick drag are a double click, too, for the browser.
      if (pressed && pressed.distanceFrom(viewportPoint) > 3) return;
      const wasOpen = target !== undefined && target === open;
      if (wasOpen && (!isPlain(target) || isOnLine(target, scenePoint))) return;
      // The box of the price that is open often reaches over the next one.
      const text = textAt(canvas, canvas.getObjects().filter((object) => !wasOpen || object !== open), scenePoint);
      // One that was hit itself is open by now.
      if (!text || !isPlain(text) || (text === target && !target.getActiveControl())) return;
      canvas.setActiveObject(text, e);
      // An open text has no handles: the next click would still count as one on them.
      text.__corner = undefined;
      text.enterEditing(e);
      text.setCursorByClick(e);
      text.fire("mousedblclick", event);
    });
  },
};

/** The text that is seen there: also above the point of a large price, under the line that crosses out an old one, and where a picture fills the letters. */
function textAt(canvas: Canvas, objects: FabricObject[], point: Point): FabricObject | undefined {
  const { target } = canvas.searchPossibleTargets(objects, point);
  if (isText(target)) return target;
  const solid = objects.filter((object) => !isLine(object));
  const { target: hit } = canvas.searchPossibleTargets(solid, point);
  const inFront = solid.slice(Math.max(solid.indexOf(hit!), 0)).filter(isPlain);
  // A line that crosses letters out runs through their middle: one below a heading is meant itself.
  const share = target && isLine(target) ? 0.5 : 1;
  const words = inFront.findLast((text) => text.visible && text.selectable && text.opacity > 0 && isOnLine(text, point, share));
  return words ?? (hit && maskAmong(solid.filter(({ selectable }) => selectable), hit));
}

/** Between a line's first letter and its last, also where there is no ink; of its height, the middle `share` counts. In an open text, the gap below it counts, too. */
function isOnLine(text: Textbox, pointer: Point, share = 1): boolean {
  const { x, y } = pointer.transform(util.invertTransform(text.calcTransformMatrix()));
  let top = -text.height / 2;
  return text._textLines.some((_, line) => {
    const left = text._getLineLeftOffset(line) - text.width / 2;
    const height = text.getHeightOfLine(line);
    const letters = height / text.lineHeight;
    const isInGap = text.isEditing && line < text._textLines.length - 1 && y > top && y < top + height;
    const isHere = x > left && x < left + text.getLineWidth(line) && (isInGap || Math.abs(y - top - letters / 2) < (letters * share) / 2);
    top += height;
    return isHere;
  });
}
