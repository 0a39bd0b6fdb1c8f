import { canvasOf, isPattern, maskAmong, model, withProps } from "@wenucraft/canvas-engine";
import type { PageCanvas, PageObject } from "../editing/editing";

type Frame = Parameters<PageCanvas["collectObjects"]>[0];

/** A frame chooses what is seen in it, as a click does: others may stand where a wreath, a text's box or a masked picture is empty. */
export function meanWhatIsSeenWithFrame(canvas: PageCanvas): void {
  const collect = canvas.collectObjects;
  canvas.collectObjects = function (frame, options) {
    const framed = (collect.call(this, frame, options) as PageObject[]).filter((object) => {
      // A pattern lies all over the page unless a mask bounds it, and nobody sees which of its tiles is the first.
      if (isPattern(object)) return object.clipPath?.absolutePositioned && !object.clipPath.inverted && showsIn(frame, object);
      return liesIn(frame, object) || showsIn(frame, object);
    });
    if (framed.length === 0) return [];
    // What is still chosen was kept by Shift: the frame adds to it.
    const chosen = new Set([...framed, ...this.getActiveObjects()]);
    // A mask takes its picture along, which may be clear in the frame.
    const goesAlong = (object: PageObject) => object.selectable && object.visible && Boolean(maskAmong(framed, object));
    return (this.getObjects() as PageObject[]).filter((object) => chosen.has(object) || goesAlong(object)).reverse();
  };
}

const liesIn = ({ left, top, width, height }: Frame, object: PageObject) =>
  object.isContainedWithinRect(new model.Point(left, top), new model.Point(left + width, top + height));

/** Pixels along a side: enough to tell whether anything is there. */
const ENOUGH = 200;

function showsIn({ left, top, width, height }: Frame, object: PageObject): boolean {
  const scale = Math.min(object.canvas!.getZoom(), ENOUGH / Math.max(width, height));
  const [{ width: W, height: H }, ctx] = canvasOf(Math.max(1, Math.ceil(width * scale)), Math.max(1, Math.ceil(height * scale)));
  ctx.setTransform(scale, 0, 0, scale, -left * scale, -top * scale);
  // Or thin lines would fall between the pixels.
  ctx.imageSmoothingQuality = "high";
  // A border's glow reaches far into the page, an inverted mask is as clear as glass, and some elements only cut into others.
  const zunStyles = { ...object.zunStyles, shadowLayers: [] };
  withProps(object, { opacity: 1, shadow: null, zunStyles, globalCompositeOperation: "source-over" }, () => object.render(ctx));
  return ctx.getImageData(0, 0, W, H).data.some((value) => value > 0);
}
