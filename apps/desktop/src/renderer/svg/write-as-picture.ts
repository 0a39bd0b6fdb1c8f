import { type Area, drawAlone, isPattern, MAX_SIDE, model, paintedIn, pictureScale, reachOf } from "@wenucraft/canvas-engine";
import { blended } from "./blend-modes";
import { drawLayers, showsItsLayers } from "./drawn-layers";

type FabricObject = model.FabricObject;

/** Pictures beyond this many pixels stand for whole pages, which have enough of their own: more would take minutes. */
const ENOUGH_PIXELS = 10_000_000;

/** An object as the page shows it, its opacity included, as an SVG picture in the space in which the object stands. `onTop` lies on it, but not on its shadows. */
export function writeAsPicture(object: FabricObject, multiplier = pictureScale(), draw = drawAlone, onTop = ""): string {
  const area = areaOf(object);
  if (!area) return "";
  const scale = scaleOf(area, multiplier);
  if (!showsItsLayers(object)) return writeDrawing(draw([object], area, scale), area, object) + onTop;
  return drawLayers(object, area, scale, draw).map(({ drawn, isElement }) => blended(object, writeDrawing(drawn, area, object) + (isElement ? onTop : ""))).join("");
}

function writeDrawing(drawn: HTMLCanvasElement, { left, top, width, height }: Area, object: FabricObject): string {
  const source = drawn.toDataURL();
  if (!source.startsWith("data:image/png")) throw new Error("The element is too large to be drawn.");
  const image = `<image x="${left}" y="${top}" width="${width}" height="${height}" preserveAspectRatio="none" xlink:href="${source}"></image>\n`;
  if (!object.group) return image;
  const toGroup = model.util.invertTransform(object.group.calcTransformMatrix());
  return `<g transform="matrix(${toGroup.join(" ")})">${image}</g>\n`;
}

/** How many pixels stand for a page unit. */
export const scaleOf = ({ width, height }: Area, multiplier = pictureScale()): number =>
  Math.min(multiplier, MAX_SIDE / Math.max(width, height), Math.max(1, Math.sqrt(ENOUGH_PIXELS / (width * height))));

const areaOf = (object: FabricObject) => (object.clipPath ? seenOf(object, boxOf(object)) : boxOf(object));

/** In whole page units, so that the pixels of the picture fall on those of the page. */
function boxOf(object: FabricObject): Area {
  object.setCoords();
  const box = isPattern(object) ? pageAround(object) : object.getBoundingRect();
  const reach = reachOf(object) + 1;
  const [left, top] = [Math.floor(box.left - reach), Math.floor(box.top - reach)];
  return { left, top, width: Math.ceil(box.left + box.width + reach) - left, height: Math.ceil(box.top + box.height + reach) - top };
}

/** What the mask lets through, if anything: often a line of letters in a whole photo, and all pixels are for them. */
function seenOf(object: FabricObject, area: Area): Area | null {
  const scale = Math.min(1, 1000 / Math.max(area.width, area.height));
  const drawn = drawAlone([object], area, scale);
  const seen = paintedIn(drawn.getContext("2d")!.getImageData(0, 0, drawn.width, drawn.height));
  if (seen.left > seen.right) return null;
  const [x, y] = [seen.left, seen.top].map((side) => Math.floor((side - 1) / scale)) as [number, number];
  const [right, bottom] = [seen.right, seen.bottom].map((side) => Math.ceil((side + 1) / scale)) as [number, number];
  return { left: area.left + x, top: area.top + y, width: right - x, height: bottom - y };
}

/** The tiles of a pattern cover the page and its bleed. */
function pageAround({ canvas }: FabricObject): Area {
  const { zun_canvas_width: width, zun_canvas_height: height } = canvas!;
  const bleed = Math.max(width, height) / 10;
  return { left: -bleed, top: -bleed, width: width + 2 * bleed, height: height + 2 * bleed };
}
