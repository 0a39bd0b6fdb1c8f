import { type Area, canvasOf, type model, withProps } from "@wenucraft/canvas-engine";
import { overrideSvg, type Undo } from "../overrides";
import { photoAsText } from "../photo";
import { lastDrawn } from "./as-it-is";
import type { Ending } from "./ending-at-cut";
import { fillBleed, outermostOf } from "./fill-bleed";
import { inUnits } from "./form";

type FabricObject = model.FabricObject;

/** In printed dots: by how much the bleed lies over what ends at the cut, so that no seam shows. */
const SEAM = 3;
/** A longer drawing surface stays empty. */
const LONGEST = 16_000;

/** In a file, what can't go on as it is gets a picture of its bleed around it, and of all that lies below. What lies above goes on by itself. */
export function writeBleed(endings: Ending[], canvas: model.Canvas, bleed: number, dots: number): Undo {
  const last = endings[lastDrawn(endings)];
  if (!last) return () => {};
  const onPage = outermostOf(last.element);
  const { backgroundColor } = canvas;
  return overrideSvg(onPage, "bleed", (own) => {
    // Pictures that were written are filtered by now.
    const page = own();
    const undo = fillBleed(endings, canvas, bleed);
    try {
      const miss = Math.max(...endings.map((ending) => ending.miss));
      const draw = () => stripsOf(canvas, bleed, miss, dots).map(([drawn, kept, scale]) => drawStrip(canvas, onPage, drawn, kept, scale));
      return page + withProps(canvas, { backgroundColor }, draw).join("");
    } finally {
      undo();
    }
  });
}

/** One along each side, in dots from the corner of the page: what is drawn, as much of the page as of the bleed that mirrors it and a dot more where the cut goes through one, and the part that is kept. */
function stripsOf(canvas: model.Canvas, bleed: number, miss: number, dots: number): [drawn: Area, kept: Area, scale: number][] {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const scale = Math.min(Math.max(1, dots), LONGEST / (Math.max(w, h) + 2 * bleed));
  const out = Math.ceil(bleed * scale);
  const inside = Math.ceil(miss * scale);
  const [deep, over] = [2 * (out + inside + 1), inside + SEAM];
  const [width, height] = [Math.round(w * scale), Math.round(h * scale)];
  const lying = { left: -out, width: width + 2 * out };
  const standing = { top: 0, height };
  return [
    [{ ...lying, top: -out, height: deep }, { ...lying, top: -out, height: out + over }, scale],
    [{ ...lying, top: height + out - deep, height: deep }, { ...lying, top: height - over, height: out + over }, scale],
    [{ ...standing, left: -out, width: deep }, { ...standing, left: -out, width: out + over }, scale],
    [{ ...standing, left: width + out - deep, width: deep }, { ...standing, left: width - over, width: out + over }, scale],
  ];
}

function drawStrip(canvas: model.Canvas, topmost: FabricObject, drawn: Area, kept: Area, scale: number): string {
  const objects = canvas.getObjects();
  const beneath = new Set<unknown>(objects.slice(0, objects.indexOf(topmost) + 1));
  const page = canvas.toCanvasElement(scale, { ...inUnits(drawn, scale), filter: (object) => beneath.has(object) });
  const [strip, ctx] = canvasOf(kept.width, kept.height);
  ctx.fillStyle = "#ffffff";
  ctx.fillRect(0, 0, kept.width, kept.height);
  ctx.drawImage(page, drawn.left - kept.left, drawn.top - kept.top);
  const [x, y, width, height] = [kept.left, kept.top, kept.width, kept.height].map((length) => length / scale);
  return `<image x="${x}" y="${y}" width="${width}" height="${height}" preserveAspectRatio="none" xlink:href="${photoAsText(strip)}"></image>\n`;
}
