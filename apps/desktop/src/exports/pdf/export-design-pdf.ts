import { mkdir, mkdtemp, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { replaceFile } from "../../files/replace-file";
import type { Exporters } from "../exporters";
import { parsePageRange } from "../page-range";
import { type RenderWindow, windowSizeFor, withRenderWindow } from "../render-window";
import { cutSheets } from "./cut-sheets";
import { fontsIn } from "./fonts-in";
import { drawPageForPrint, type PageDrawing } from "./page-drawing";
import { sheetDocument } from "./sheet-document";
import { planPdf } from "./sheet-plan";

/** Writes the chosen pages as one PDF: each goes onto a sheet, and the sheets are printed together. */
export const exportDesignPdf: Exporters["exportDesignPdf"] = async ({ doc, outFile, options, ...job }) => {
  const selected = parsePageRange(options.pages, doc.pages.length);
  const plan = planPdf(doc, options);
  const { inches, bleed, paper, plan: sheets } = plan;

  const { pdf, drawings } = await withRenderWindow(job, windowSizeFor(doc), async (render) => {
    const drawings: PageDrawing[] = [];
    for (const index of selected) drawings.push(await drawPageForPrint(render, doc, index, plan, options.background !== false));
    const html = sheetDocument(plan, { title: titleOf(doc), fonts: doc.fontUrls ?? {}, bodies: drawings.map(({ body }) => body) });
    if (process.env["WENU_PDF_KEEP"]) await keep(html);
    return { drawings, pdf: cutSheets(await print(render, html, selected.length), sheets.sheet, selected.length) };
  });

  await mkdir(dirname(outFile), { recursive: true });
  await replaceFile(outFile, (unfinished) => writeFile(unfinished, pdf));
  return {
    pages: drawings.map(({ report }) => report),
    files: [outFile],
    bytes: pdf.length,
    copies: sheets.centres.length,
    rotated: sheets.rotated,
    ...fontsIn(pdf),
    inches,
    sheet: { ...sheets.sheet, paper: paper?.label ?? "the design size" },
    bleed,
    exported: selected.map((index) => index + 1),
  };
};

/** Pictures load with the document, fonts only when they are asked for. */
const FONTS = "Promise.allSettled([...document.fonts].map((face) => face.load())).then(() => document.fonts.ready).then(() => {})";

async function print(render: RenderWindow, html: string, pages: number): Promise<Uint8Array> {
  const { window } = render;
  await render.step(window.loadHtml(html), { ms: 30_000, label: "load document" });
  await render.step(window.evaluate(FONTS), { ms: 30_000, label: "fonts" });
  return render.step(window.printToPdf({ preferCssPageSize: true, printBackground: true }), { ms: 30_000 + 10_000 * pages, label: "print" });
}

/** The terms of a design from the shop travel in the file. */
function titleOf({ name, origin }: PageDesign): string {
  const terms = origin === "orvane" ? " — personal use, not licensed for resale" : "";
  return ((name || "Design").replace(/[<>&]/g, " ").trim() || "Design") + terms;
}

/** For a developer who looks into how a page was laid out. */
async function keep(html: string): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), "wenu-pdf-"));
  await writeFile(join(folder, "document.html"), html);
  console.log(`pdf working folder kept: ${folder}`);
}
