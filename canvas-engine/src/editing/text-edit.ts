import { NEW_TEXT, PLACEHOLDER_TEXT } from "../elements/text-box";
import { ActiveSelection, type Canvas, type FabricObject, IText, type Point, Textbox, util } from "../model";
import { growAsNeeded } from "../objects/grown-box";
import { tidyPastedText } from "../objects/pasted-text";
import { rewriteText } from "../objects/rewrite-text";
import { isText } from "../util/kinds";
import { withProps } from "../util/with-props";
import { tellLeader, updateFlowCopies } from "./flow-copies";
import { updateMaskCopies } from "./mask-copies";

/** Empties the placeholder when editing begins, and puts it back when nothing was typed. */
export const TextEditHook = {
  hook(canvas: Canvas) {
    canvas.on("text:editing:entered", ({ target }) => {
      // The caret stands still while the keyboard is elsewhere.
      target.hiddenTextarea?.addEventListener("focus", () => target.initDelayedCursor(true));
      if (target.hiddenTextarea) tidyPastedText(target.hiddenTextarea);
      // A double click selects one word: the other would stay behind what is typed.
      if (target.text === NEW_TEXT) target.once("mousedblclick", () => void (target.text === NEW_TEXT && target.cmdAll()));
      if (!isPlain(target) || target.text !== PLACEHOLDER_TEXT) return;
      growAsNeeded(target, () => rewriteText(target, ""));
      target.setCoords();
      canvas.renderAll();
      // Leaving without typing is no change.
      (target as unknown as { _textBeforeEdit: string })._textBeforeEdit = "";
    });
    canvas.on("text:editing:exited", ({ target }) => {
      if (!isPlain(target) || target.text !== "") return;
      putPlaceholder(canvas, target);
      canvas.renderAll();
    });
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
      const isOnHandle = target?.getActiveControl();
      const text = isOnHandle ? seenAt(canvas, scenePoint) : target && target === open ? besideOpen(canvas, target, scenePoint) : betweenLetters(canvas, target, scenePoint);
      if (!text || !isPlain(text)) return;
      canvas.setActiveObject(text, e);
      // An open text has no handles: the next click would still count as one on them.
      text.__corner = undefined;
      text.enterEditing(e);
      text.setCursorByClick(e);
      text.fire("mousedblclick", event);
    });
  },
};

/** The box of the price that is open often reaches over the next one: a double click there means that. */
function besideOpen(canvas: Canvas, open: FabricObject, point: Point): FabricObject | undefined {
  if (!isPlain(open) || isOnLine(open, point)) return undefined;
  return seenAt(canvas, point, open);
}

/** Also where the handles of what is chosen lie over a small number, as in a calendar. */
function seenAt(canvas: Canvas, point: Point, except?: FabricObject): FabricObject | undefined {
  const { target } = canvas.searchPossibleTargets(canvas.getObjects().filter((object) => object !== except), point);
  return betweenLetters(canvas, target, point) ?? target;
}

/** Above the point of a large price there is no ink to hit. */
function betweenLetters(canvas: Canvas, hit: FabricObject | undefined, point: Point): FabricObject | undefined {
  if (isText(hit) || hit instanceof ActiveSelection) return undefined;
  const inFront = canvas.getObjects().slice(canvas.getObjects().indexOf(hit!) + 1);
  return inFront.filter(isPlain).findLast((text) => text.visible && text.selectable && text.opacity > 0 && isOnLine(text, point));
}

/** Between a line's first letter and its last, also where there is no ink. */
function isOnLine(text: Textbox, pointer: Point): boolean {
  const { x, y } = pointer.transform(util.invertTransform(text.calcTransformMatrix()));
  let top = -text.height / 2;
  return text._textLines.some((_, line) => {
    const left = text._getLineLeftOffset(line) - text.width / 2;
    const height = text.getHeightOfLine(line);
    const isHere = x > left && x < left + text.getLineWidth(line) && y > top && y < top + height / text.lineHeight;
    top += height;
    return isHere;
  });
}

/** Reads a page as it is once nobody types: a text that is open and empty has its placeholder then. */
export function readAsLeft<T>(canvas: Canvas, read: () => T): T {
  const text = canvas.getActiveObject();
  if (!(text instanceof IText) || !text.isEditing || !isPlain(text) || text.text !== "") return read();
  const { styles, width, left, top, zunStyles } = text;
  // The keyboard doesn't hear of it.
  return withProps(text, { isEditing: false }, () => {
    putPlaceholder(canvas, text);
    try {
      return read();
    } finally {
      text.set({ text: "", styles, width, left, top, zunStyles });
      bringAlong(canvas, text);
    }
  });
}

const isPlain = (text: FabricObject | IText): text is Textbox => text instanceof Textbox && text.type === "textbox" && !globalThis.eyeDropper;

function putPlaceholder(canvas: Canvas, text: IText) {
  growAsNeeded(text, () => rewriteText(text, PLACEHOLDER_TEXT));
  bringAlong(canvas, text);
}

function bringAlong(canvas: Canvas, text: IText) {
  text.setCoords();
  tellLeader(text);
  updateFlowCopies(canvas);
  updateMaskCopies(canvas, "text_changed");
}
