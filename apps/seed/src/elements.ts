/** Records of the elements that the example designs are made of. */
import { createHash } from "node:crypto";
import type { ElementRecord } from "@wenucraft/design-format";
import type { SeedFont } from "./fonts";

export type Align = "left" | "center" | "right";

export interface TextSpec {
  text: string;
  font: SeedFont;
  size: number;
  fill: string;
  /** Where the first line stands: its left end, middle or right end, and its baseline. */
  x: number;
  y: number;
  align?: Align;
  letterSpacing?: number;
  /** A wider box than the text needs, for a text that may grow. */
  width?: number;
}

/** The object model puts a line's baseline this far below the box's top, in font sizes. */
const BASELINE = 1.13 * (1 - 0.222);

export function text(spec: TextSpec): ElementRecord {
  const { font, size, align = "center", letterSpacing = 0 } = spec;
  const lines = spec.text.split("\n");
  // A little air keeps a line from breaking where the browser measures a hair wider.
  const needed = Math.ceil(Math.max(...lines.map((line) => font.measure(line, size, letterSpacing))) * 1.02 + 4);
  const width = Math.max(spec.width ?? 0, needed);
  const left = align === "left" ? spec.x : align === "right" ? spec.x - width : spec.x - width / 2;
  return element({
    type: "textbox",
    left: round(left),
    top: round(spec.y - BASELINE * size),
    width,
    height: round(size * 1.13 * (1 + (lines.length - 1) * 1.16)),
    fill: spec.fill,
    text: spec.text,
    fontFamily: font.id,
    fontSize: size,
    fontWeight: "normal",
    fontStyle: "normal",
    textAlign: align,
    charSpacing: Math.round((letterSpacing / size) * 1000),
    lineHeight: 1.16,
    styles: {},
    perPixelTargetFind: true,
    zunElementType: "text",
    zunSelectionControl: "turn_off_middle_point",
    zunStyles: { color: spec.fill },
  });
}

export interface PictureSpec {
  ref: string;
  name: string;
  mime: string;
  /** Pixels of the file. */
  width: number;
  height: number;
  left: number;
  top: number;
  /** Size on the page. */
  shown: number;
}

export function picture(spec: PictureSpec): ElementRecord {
  const scale = spec.shown / spec.width;
  return element({
    type: "image",
    left: spec.left,
    top: spec.top,
    width: spec.width,
    height: spec.height,
    scaleX: scale,
    scaleY: scale,
    cropX: 0,
    cropY: 0,
    src: spec.ref,
    crossOrigin: "anonymous",
    filters: [],
    perPixelTargetFind: true,
    zunElementType: "image",
    zunMineType: spec.mime,
    zunName: spec.name,
    zunStyles: {},
  });
}

export function shape(type: "rect" | "ellipse", name: string, own: ElementRecord): ElementRecord {
  return element({ type, strokeWidth: 0, stroke: null, ...own, perPixelTargetFind: true, zunElementType: "shape", zunName: name, zunStyles: {} });
}

const element = (own: ElementRecord): ElementRecord => ({ version: "5.3.0", originX: "left", originY: "top", angle: 0, opacity: 1, visible: true, ...own });

/** Gives every element of a page its id: the same one each time, so that a seeded library can be compared with another. */
export function withIds(design: string, page: number, elements: ElementRecord[]): ElementRecord[] {
  return elements.map((record, index) => {
    const id = createHash("sha256").update(`${design}/${page}/${index}`).digest("hex").slice(0, 24);
    return { id, zunElementId: id, ...record };
  });
}

export const round = (value: number) => Math.round(value * 100) / 100;
