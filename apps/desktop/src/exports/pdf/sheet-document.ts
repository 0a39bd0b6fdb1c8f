import type { Size } from "@wenucraft/design-format";
import { sharePictures } from "../../renderer/svg/shared-pictures";
import { fontFaces } from "../font-faces";
import { namespaceIds } from "./namespace-ids";
import type { PdfPlan } from "./sheet-plan";
import { trimMarks } from "./trim-marks";

interface SheetContent {
  title: string;
  /** Font files by family. */
  fonts: Record<string, string>;
  /** One drawing for each page, as large as a cell and what it spills. */
  bodies: string[];
}

/**
 * The document that is printed: a sheet for each page of the design, with a copy at every place of the plan.
 * It is laid out for nothing else: a picture that a screen has begun to decode would be stored once more for each page.
 */
export function sheetDocument(plan: PdfPlan, { title, fonts, bodies }: SheetContent): string {
  const { marks, bleed } = plan;
  const { centres, cell } = plan.plan;
  const frame = marks > 0 ? trimMarks(cell, marks, bleed) : "";
  const several = bodies.length * centres.length > 1;
  const copy = (body: string, page: number, place: number) => {
    const drawing = several ? namespaceIds(body, `__p${page}c${place}`) : body;
    return `<div class="copy c${place}"><div class="turn"><div class="art">${drawing}</div>${frame}</div></div>`;
  };
  const { drawings, pictures } = sharePictures(bodies, "sheet-picture", centres.length);
  const shared = pictures && `<svg width="0" height="0" style="position:absolute"><defs>${pictures}</defs></svg>`;
  const pages = drawings.map((body, page) => `<div class="page">${centres.map((_, place) => copy(body, page, place)).join("")}</div>`);
  return `<!doctype html><html><head><meta charset="utf-8"><meta http-equiv="Content-Security-Policy" content="script-src 'none'; frame-src 'none'; object-src 'none'">
<title>${escapeText(title)}</title>${Object.values(fonts).map(preload).join("")}<style>${fontFaces(fonts)}${layout(plan)}</style></head><body>${shared}${pages.join("\n")}</body></html>`;
}

const escapeText = (text: string) => text.replaceAll("&", "&amp;").replaceAll("<", "&lt;");

/** A font that nothing on the screen uses would be loaded last. */
const preload = (url: string) => `<link rel="preload" as="font" crossorigin href="${escapeText(url).replaceAll('"', "&quot;")}">`;

function layout({ marks, paper, spill, plan: { sheet, cell, centres, rotated } }: PdfPlan): string {
  const footprint = rotated ? { width: cell.height, height: cell.width } : cell;
  const places = centres.map(({ x, y }, place) => `.c${place}{left:${x - footprint.width / 2}in;top:${y - footprint.height / 2}in}`);
  const printed = printedSize(sheet);
  return `
@page{size:${printed.width}in ${printed.height}in;margin:0}
html,body{margin:0;padding:0}
.page{position:relative;width:${pixels(sheet.width)}px;height:${pixels(sheet.height)}px;overflow:hidden;break-after:page;${paper || marks > 0 ? "background:#fff" : ""}}
.page:last-child{break-after:auto}
.copy{position:absolute;${sized(footprint)}}
${places.join("\n")}
.turn{position:absolute;left:0;top:0;${sized(cell)};transform-origin:0 0;${rotated ? `transform:translateX(${cell.height}in) rotate(90deg)` : ""}}
.art{position:absolute;left:${-spill}in;top:${-spill}in;${sized(grown(cell, spill))};overflow:hidden;isolation:isolate}
.marks{position:absolute;left:${-marks}in;top:${-marks}in}
svg{display:block}
@media screen{body{display:none}}`;
}

const sized = ({ width, height }: Size) => `width:${width}in;height:${height}in`;

export const grown = ({ width, height }: Size, margin: number): Size => ({ width: width + 2 * margin, height: height + 2 * margin });

/** Seven inches given in millimetres are a hair more than seven: with one more pixel for that, each page would go on on a second sheet. */
const pixels = (inches: number) => Math.ceil(inches * 96 - 1e-4);

/** The print engine rounds sheets to pixels and dots: one that doesn't come out even is printed larger, and cut. */
function printedSize({ width, height }: Size): Size {
  const isEven = (inches: number) => Math.abs(inches * 12 - Math.round(inches * 12)) < 1e-6;
  const side = (inches: number) => (isEven(inches) ? inches : (Math.ceil(inches * 96) + 1) / 96);
  return { width: side(width), height: side(height) };
}
