import type { PageDesign, PdfExportResult } from "@wenucraft/bridge";
import { collectFontIds, type ElementRecord, isRecord, walkTexts } from "@wenucraft/design-format";
import { bytesOfDataUrl, type RenderWindow } from "../render-window";
import { grown } from "./sheet-document";
import type { PdfPlan } from "./sheet-plan";

export interface PageDrawing {
  /** Markup as large as a cell of the sheet. */
  body: string;
  report: PdfExportResult["pages"][number];
}

const PRINT_DPI = 300;
/** The largest surface that the engine draws on. */
const MOST_PIXELS = 16_384 * 8_192;
const LONGEST_SIDE = 16_384;

/** A damaged font can keep its reader busy for ever, and the window with it. */
export class UnreadFonts extends Error {}

/** One page as vectors, or as a picture when it can't be written so. Letters with a gradient are pictures unless their fonts are read. */
export async function drawPageForPrint(render: RenderWindow, doc: PageDesign, index: number, plan: PdfPlan, background: boolean, readFonts: boolean): Promise<PageDrawing> {
  const page = index + 1;
  const { width, height } = grown(plan.plan.cell, plan.spill);
  const bleed = ((plan.bleed + plan.spill) * doc.width) / plan.inches.width;
  await render.load();
  const drawn = render.draw(doc, index);
  const fonts = readFonts ? fontsOfGradients(doc, index) : {};
  const read = Object.keys(fonts).length > 0 && render.meanwhile("prepareOutlines", [fonts], { ms: 30_000, label: "read fonts" }).catch((reason: Error) => {
    throw new UnreadFonts(reason.message);
  });
  // Asked for at once: between two calls, the window would first paint the page that nobody sees.
  const written = Promise.all([
    render.call("toSVG", [{ width: `${width}in`, height: `${height}in` }, bleed, false, background, "print", plan.bleed === 0]),
    render.whenDrawn<number>("globalThis.__rasterisedForPdf ?? 0"),
  ]);
  written.catch(() => {});
  await Promise.all([drawn, read]);
  let reason = "no SVG produced";
  try {
    const [svg, rasterised] = await written;
    if (svg) return { body: printable(svg), report: { page, route: "vector", ...(rasterised > 0 && { rasterised }) } };
  } catch (error) {
    reason = (error as Error).message;
  }
  const picture = await drawPicture(render, doc, page, plan.inches.width, bleed, background);
  const body = `<svg viewBox="0 0 1 1" preserveAspectRatio="none" style="width:${width}in;height:${height}in"><image width="1" height="1" preserveAspectRatio="none" xlink:href="${picture}"></image></svg>`;
  console.warn(`page ${page} exported as raster: ${reason}`);
  return { body, report: { page, route: "raster", reason } };
}

/** The files of fonts whose letters have a gradient: these become shapes. */
function fontsOfGradients({ pages, fontUrls = {} }: PageDesign, index: number): Record<string, string> {
  const elements: ElementRecord[] = [];
  walkTexts(pages[index], (owner, key) => {
    if (key === "type" && [owner["fill"], owner["stroke"]].some(isRecord)) elements.push(owner as ElementRecord);
  });
  const used = collectFontIds({ pages: [{ ...pages[index]!, elements }] });
  return Object.fromEntries(Object.entries(fontUrls).filter(([family]) => used.includes(family)));
}

/** Print has no blending that adds light: this one comes nearest. */
const printable = (svg: string) => svg.replaceAll('<g style="mix-blend-mode:screen;mix-blend-mode:plus-lighter">', '<g style="mix-blend-mode:screen">');

async function drawPicture(render: RenderWindow, doc: PageDesign, page: number, inches: number, bleed: number, background: boolean): Promise<string> {
  const { width, height } = grown(doc, bleed);
  const wanted = Math.max(1, (inches * PRINT_DPI) / doc.width);
  const scale = Math.min(wanted, LONGEST_SIDE / Math.max(width, height), Math.sqrt(MOST_PIXELS / (width * height)));
  const picture = await render.call("rasterize", [scale, "png", undefined, !background, Math.floor(bleed * scale)]);
  if (bytesOfDataUrl(picture).length === 0) throw new Error(`Page ${page} is too large to be drawn.`);
  return picture;
}
