import type { model } from "@wenucraft/canvas-engine";
import { override, type Undo } from "./overrides";

/** What the bleed shows of a background picture that covers the page: the same picture, a little larger, from beneath. Empty for others. */
export function backgroundInBleed(canvas: model.Canvas, bleed: number): string {
  const larger = largerInBleed(canvas, bleed);
  if (!larger) return "";
  return `<clipPath id="bleed-ring"><path d="${ringAround(canvas, bleed)}"></path></clipPath>
<g clip-path="url(#bleed-ring)"><g transform="matrix(${larger.join(" ")})">${canvas.backgroundImage!.toSVG()}</g></g>
`;
}

/** The same on a drawing surface, until it is undone. */
export function drawBackgroundInBleed(canvas: model.Canvas, bleed: number): Undo {
  const larger = largerInBleed(canvas, bleed);
  if (!larger) return () => {};
  const picture = canvas.backgroundImage!;
  const { render } = picture;
  return override(picture, "render", (ctx) => {
    ctx.save();
    ctx.clip(new Path2D(ringAround(canvas, bleed)));
    ctx.transform(...larger);
    render.call(picture, ctx);
    ctx.restore();
    render.call(picture, ctx);
  });
}

function largerInBleed({ backgroundImage, zun_canvas_width: w, zun_canvas_height: h }: model.Canvas, bleed: number): model.TMat2D | null {
  if (!backgroundImage || bleed <= 0) return null;
  backgroundImage.setCoords();
  const { left, top, width, height } = backgroundImage.getBoundingRect();
  const coversPage = left <= 0.5 && top <= 0.5 && left + width >= w - 0.5 && top + height >= h - 0.5;
  const coversBleed = left <= -bleed && top <= -bleed && left + width >= w + bleed && top + height >= h + bleed;
  if (!coversPage || coversBleed) return null;
  const scale = Math.max((w + 2 * bleed) / w, (h + 2 * bleed) / h);
  return [scale, 0, 0, scale, (w / 2) * (1 - scale), (h / 2) * (1 - scale)];
}

/** Inside the trim nothing changes, also where the picture is see-through. */
const ringAround = ({ zun_canvas_width: w, zun_canvas_height: h }: model.Canvas, bleed: number): string =>
  `M${-bleed} ${-bleed}H${w + bleed}V${h + bleed}H${-bleed}ZM0 0V${h}H${w}V0Z`;
