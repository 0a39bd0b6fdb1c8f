import { drawAlone, type model, withProps } from "@wenucraft/canvas-engine";
import { overrideSvg, type Undo, undoAll } from "../overrides";
import { scaleOf, writeAsPicture } from "../write-as-picture";
import { drawOnLarger } from "./draw-in-bleed";
import { type Ending, ringAround } from "./endings";
import { missOf } from "./fills-page";

/** Once shapes are spread: pictures that end at the cut lie on larger ones. */
export const writeInBleed = (endings: Ending[], canvas: model.Canvas, bleed: number): Undo =>
  undoAll(endings.filter(({ kind }) => kind !== "shape").map((ending, index) =>
    overrideSvg(ending.element, (own) => {
      const { element, larger, kind } = ending;
      // See-through in places, it can't lie on another, nor end beside it without a line.
      if (kind === "frame") return pictureWithBleed(ending, canvas, bleed);
      const onLarger = (markup: string) => `<g transform="matrix(${larger.join(" ")})">${markup}</g>\n${markup}`;
      const both = () => (kind === "drawing" ? own() + bleedOfDrawing(ending, canvas, bleed, `bleed-${index}`) : onLarger(own()));
      return `<g opacity="${element.opacity}">${withProps(element, { opacity: 1 }, both)}</g>\n`;
    }),
  ));

/** Where the cut goes through a pixel, all parts of a drawing that end there would show. So its bleed is a picture that covers them. */
function bleedOfDrawing(ending: Ending, canvas: model.Canvas, bleed: number, id: string): string {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const covered = Math.max(0, missOf(ending.element, canvas)) + 1;
  const picture = pictureWithBleed(ending, canvas, bleed, (objects, area, scale) => {
    const drawn = drawAlone(objects, area, scale);
    const ctx = drawn.getContext("2d")!;
    ctx.setTransform(scale, 0, 0, scale, -area.left * scale, -area.top * scale);
    // Further in than what shows: to some programs, what is see-through is black along its edge.
    const hole = covered + 10;
    ctx.clearRect(hole, hole, w - 2 * hole, h - 2 * hole);
    return drawn;
  });
  return `<clipPath id="${id}"><path d="${ringAround(canvas, bleed, covered)}"></path></clipPath>
<g clip-path="url(#${id})">${picture}</g>
`;
}

/** All of a picture and its bleed, as pixels. */
function pictureWithBleed(ending: Ending, canvas: model.Canvas, bleed: number, draw = drawAlone): string {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const around = Math.ceil(bleed);
  const area = { left: -around, top: -around, width: w + 2 * around, height: h + 2 * around };
  const undo = drawOnLarger(ending, canvas, around);
  try {
    // In whole pixels, so that the cut goes between two.
    return withProps(ending.element, { canvas }, () => writeAsPicture(ending.element, Math.floor(scaleOf(area)), draw, area));
  } finally {
    undo();
  }
}
