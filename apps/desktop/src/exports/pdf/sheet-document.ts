import type { SheetPlan, Size } from "@wenucraft/design-format";
import { namespaceIds } from "./namespace-ids";
import { trimMarks } from "./trim-marks";

export interface SheetOptions {
  title: string;
  plan: SheetPlan;
  /** Inches on each side of a copy, within its cell. */
  bleed: number;
  /** Inches that the trim marks take, or 0 for none. */
  marks: number;
  /** Paint the paper white where nothing is printed. */
  white: boolean;
  /** Font files by family. */
  fonts: Record<string, string>;
  /** One drawing for each page, as large as a cell. */
  bodies: string[];
}

/** The document that is printed: a sheet for each page of the design, with a copy at every place of the plan. */
export function sheetDocument({ title, plan, bleed, marks, white, fonts, bodies }: SheetOptions): string {
  const { centres, cell } = plan;
  const frame = marks > 0 ? trimMarks(cell, marks, bleed) : "";
  const several = bodies.length * centres.length > 1;
  const copy = (body: string, page: number, place: number) => {
    const drawing = several ? namespaceIds(body, `__p${page}c${place}`) : body;
    return `<div class="copy c${place}"><div class="turn"><div class="art">${drawing}</div>${frame}</div></div>`;
  };
  const pages = bodies.map((body, page) => `<div class="page">${centres.map((_, place) => copy(body, page, place)).join("")}</div>`);
  return `<!doctype html><html><head><meta charset="utf-8"><meta http-equiv="Content-Security-Policy" content="script-src 'none'; frame-src 'none'; object-src 'none'">
<title>${escapeText(title)}</title><style>${fontFaces(fonts)}${layout(plan, marks, white)}</style></head><body>${pages.join("\n")}</body></html>`;
}

const escapeText = (text: string) => text.replaceAll("&", "&amp;").replaceAll("<", "&lt;");

const fontFaces = (fonts: Record<string, string>) =>
  Object.entries(fonts).map(([family, url]) => `@font-face{font-family:${quoted(family)};src:url(${quoted(url)})}`).join("");

/** A style sheet's text: whatever could end it, or the style element around it, is written as a number. */
const quoted = (text: string) => `'${text.replace(/['"\\<>&\n\r\f]/g, (character) => `\\${character.charCodeAt(0).toString(16)} `)}'`;

function layout({ sheet, cell, centres, rotated }: SheetPlan, marks: number, white: boolean): string {
  const footprint = rotated ? { width: cell.height, height: cell.width } : cell;
  const places = centres.map(({ x, y }, place) => `.c${place}{left:${x - footprint.width / 2}in;top:${y - footprint.height / 2}in}`);
  return `
@page{${sized(sheet, "size")};margin:0}
html,body{margin:0;padding:0}
.page{position:relative;${sized(sheet)};overflow:hidden;break-after:page;${white ? "background:#fff" : ""}}
.page:last-child{break-after:auto}
.copy{position:absolute;${sized(footprint)}}
${places.join("\n")}
.turn{position:absolute;left:0;top:0;${sized(cell)};transform-origin:0 0;${rotated ? `transform:translateX(${cell.height}in) rotate(90deg)` : ""}}
.art{position:absolute;left:0;top:0;${sized(cell)};overflow:hidden}
.marks{position:absolute;left:${-marks}in;top:${-marks}in}
svg{display:block}`;
}

const sized = ({ width, height }: Size, as?: "size") => (as ? `size:${width}in ${height}in` : `width:${width}in;height:${height}in`);
