import { mkdir, writeFile } from "node:fs/promises";
import { dirname } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { replaceFile } from "../../files/replace-file";
import type { Exporters } from "../exporters";
import { parsePageRange } from "../page-range";
import { type RenderWindow, windowSizeFor, withRenderWindow } from "../render-window";
import { LibraryFiles } from "../svg/library-files";
import { cutSheets } from "./cut-sheets";
import { fontsIn } from "./fonts-in";
import { drawPageForPrint, type PageDrawing, UnreadFonts } from "./page-drawing";
import { PrintFolder } from "./print-folder";
import { sheetDocument } from "./sheet-document";
import { planPdf } from "./sheet-plan";

/** Writes the chosen pages as one PDF: each goes onto a sheet, and the sheets are printed together. */
export const exportDesignPdf: Exporters["exportDesignPdf"] = async ({ doc, outFile, vaultRoot, options, ...job }) => {
  const selected = parsePageRange(options.pages, doc.pages.length);
  const plan = planPdf(doc, options);
  const { inches, bleed, paper, plan: sheets } = plan;

  const library = new LibraryFiles(vaultRoot);
  const draw = (render: RenderWindow, readFonts: boolean) => PrintFolder.during((address) => library.readPicture(address, render), async (folder) => {
    const drawings: PageDrawing[] = [];
    for (const index of selected) {
      const { body, report } = await drawPageForPrint(render, doc, index, plan, options.background !== false, readFonts);
      drawings.push({ body: await folder.takePictures(body), report });
    }
    const html = sheetDocument(plan, { title: titleOf(doc), fonts: doc.fontUrls ?? {}, bodies: drawings.map(({ body }) => body) });
    return { drawings, pdf: await print(render, await folder.addDocument(html), selected.length) };
  });
  const attempt = (readFonts: boolean) => withRenderWindow(job, windowSizeFor(doc), (render) => draw(render, readFonts));
  const { pdf, drawings } = await attempt(true).catch((reason) => {
    if (reason instanceof UnreadFonts) return attempt(false);
    throw reason;
  });
  const pieces = cutSheets(pdf, plan, selected.length);

  await mkdir(dirname(outFile), { recursive: true });
  await replaceFile(outFile, (unfinished) => writeFile(unfinished, pieces));
  return {
    pages: drawings.map(({ report }) => report),
    files: [outFile],
    bytes: pieces.reduce((sum, { length }) => sum + length, 0),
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

async function print(render: RenderWindow, file: string, pages: number): Promise<Buffer> {
  const { window } = render;
  await render.step(window.loadFile(file), { ms: 30_000, label: "load document" });
  await render.step(window.evaluate(FONTS), { ms: 30_000, label: "fonts" });
  const pdf = await render.step(window.printToPdf({ preferCssPageSize: true, printBackground: true }), { ms: 30_000 + 10_000 * pages, label: "print" });
  return Buffer.from(pdf.buffer, pdf.byteOffset, pdf.byteLength);
}

/** The terms of a design from the shop travel in the file. */
function titleOf({ name, origin }: PageDesign): string {
  const terms = origin === "orvane" ? " — personal use, not licensed for resale" : "";
  return ((name || "Design").replace(/[<>&]/g, " ").trim() || "Design") + terms;
}
