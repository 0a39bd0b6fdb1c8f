import type { model } from "@wenucraft/canvas-engine";

/** What the bleed shows of a background picture that covers the page: the same picture, a little larger, from beneath. Empty for others. */
export function backgroundInBleed(canvas: model.Canvas, bleed: number): string {
  const { backgroundImage, zun_canvas_width: w, zun_canvas_height: h } = canvas;
  if (!backgroundImage || bleed <= 0) return "";
  backgroundImage.setCoords();
  const { left, top, width, height } = backgroundImage.getBoundingRect();
  const coversPage = left <= 0.5 && top <= 0.5 && left + width >= w - 0.5 && top + height >= h - 0.5;
  const coversBleed = left <= -bleed && top <= -bleed && left + width >= w + bleed && top + height >= h + bleed;
  if (!coversPage || coversBleed) return "";
  const scale = Math.max((w + 2 * bleed) / w, (h + 2 * bleed) / h);
  // Inside the trim nothing changes, also where the picture is see-through.
  const ring = `M${-bleed} ${-bleed}H${w + bleed}V${h + bleed}H${-bleed}ZM0 0V${h}H${w}V0Z`;
  return `<clipPath id="bleed-ring"><path d="${ring}"></path></clipPath>
<g clip-path="url(#bleed-ring)"><g transform="translate(${w / 2} ${h / 2}) scale(${scale}) translate(${-w / 2} ${-h / 2})">${backgroundImage.toSVG()}</g></g>
`;
}
