/** PDF files for print: their size, their pages, several copies on a sheet, and the fonts in them. */
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { dirname, join } from "node:path";
import type { PdfExportOptions } from "@wenucraft/bridge";
import type { ElementRecord } from "@wenucraft/design-format";
import { namespaceIds } from "../../exports/pdf/namespace-ids";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";
import { colourAt, inkEdges, inkIn, near, pageColour } from "../measure/bitmap";
import { pdfPage, psName } from "../measure/files";
import { placesAtLetter } from "../measure/masks";
import { renderPdf } from "../measure/outputs";
import { findCopies, titleOf } from "../measure/pdf-measure";

const checks = [
  "export page runs the current engine",
  "vector PDF export",
  "files on disk",
  "a multi-page design exports as one PDF",
  "the PDF embeds the design's own fonts",
  "an element clipped to text prints as drawn",
  "orvane print size survives import",
  "PDF page is the physical size",
  "a letter design exports on letter paper",
  "the KIVU template carries its own fonts",
  "the KIVU template matches orvane: nothing off the page",
  "bleed and crop marks size the sheet",
  "a page range exports only those pages",
  "a range with no pages is refused with a reason",
  "PDF on a chosen page size: the sheet is that paper, one copy centred",
  "more than one to a sheet: two copies, turned to fit, ink in both halves",
  "the two copies line up with each other",
  "with bleed and trim marks the two copies still line up",
  "two to a sheet with bleed and trim marks lands both copies on the page",
  "two copies of a drawing never share a clip path or gradient by name",
  "every copy of a two-page design lands in the same place on every sheet",
  "a design too big for the paper says so, and what to do",
  "including the background colour prints it; leaving it out prints paper",
  "the exported file says what it is, so it still says it after it is passed on",
] as const;
type Run = FrameOf<typeof checks>;

export const printing: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    engine(frame);
    await wholeDesign(frame);
    await otherDesigns(frame);
    await pages(frame);
    await sheets(frame);
    await background(frame);
  },
};

async function exportPdf({ scene }: Run, id: string, options: PdfExportOptions = {}) {
  const result = (await scene(({ wenu }, id, options) => wenu.exportPdf(id, options), id, options))!;
  const bytes = readFileSync(result.files[0]!);
  return { ...result, file: result.files[0]!, box: pdfPage(bytes) ?? [], sheets: (bytes.toString("latin1").match(/\/Type\s*\/Page\b/g) ?? []).length };
}
/** Null when it was exported. */
const refusal = ({ scene }: Run, id: string, options: PdfExportOptions) =>
  scene(({ wenu }, id, options) => wenu.exportPdf(id, options).then(() => null, (error: Error) => error.message), id, options);

const named = ({ app }: Run, part: string) => app.vault.list({ limit: 100 }).find(({ name }) => name.includes(part))!.id;

/** The names by which a PDF knows the fonts that a design brings. */
function ownFonts({ app }: Run, id: string): { all: string[]; used: string[] } {
  const { document } = app.vault.get(id)!;
  const names = new Map(Object.entries(document.fonts ?? {}).map(([family, ref]) => [family, psName(readFileSync(app.vault.resolve(ref)!))!]));
  const texts = document.pages.flatMap(({ elements }) => elements).filter(({ text, shadow }) => text && !shadow);
  return { all: [...names.values()], used: [...new Set(texts.flatMap(({ fontFamily }) => names.get(fontFamily!) ?? []))] };
}

/** Newest change to any source under these folders. */
function newest(folders: string[]): number {
  const files = folders.flatMap((folder) => readdirSync(folder, { recursive: true, withFileTypes: true }));
  return Math.max(...files.filter((file) => file.isFile() && !file.name.endsWith(".test.ts")).map((file) => statSync(join(file.parentPath, file.name)).mtimeMs));
}

function engine({ check, app }: Run): void {
  const sources = ["../src/renderer", "../../../canvas-engine/src"].map((folder) => join(app.places.folder, folder));
  const [built, changed] = [newest([dirname(app.places.RENDERER_HTML)]), newest(sources)];
  check("export page runs the current engine", built >= changed, `built ${Math.round((built - changed) / 1000)} s after the last change to its sources`);
}

async function wholeDesign(frame: Run): Promise<void> {
  const { check, state, scene } = frame;
  const pdf = await exportPdf(frame, state.designId);
  const vector = pdf.pages.filter(({ route }) => route === "vector").length;
  check("vector PDF export", pdf.pages.length === 5 && vector === 5, `${pdf.pages.length} page(s), ${vector} vector, ${pdf.fonts} embedded font(s)`);
  check("files on disk", pdf.files.length > 0 && pdf.files.every((file) => existsSync(file)), `${pdf.files.length} file(s) in ${pdf.outDir}`);
  check("a multi-page design exports as one PDF", pdf.files.length === 1 && pdf.sheets === 5, `${pdf.files.length} file, ${pdf.sheets} pages in it`);
  const { used } = ownFonts(frame, state.designId);
  const missing = used.filter((name) => !pdf.fontNames.includes(name));
  check("the PDF embeds the design's own fonts", used.length > 0 && missing.length === 0,
    missing.length > 0 ? `missing ${missing.join(", ")}; embedded: ${pdf.fontNames.join(", ")}` : `${used.join(", ")} embedded`);
  const [first] = pdf.pages;
  const { letter, beside } = await throughLetters(frame);
  check("an element clipped to text prints as drawn", first!.route === "vector" && first!.rasterised === 1 && isFoil(letter) && near([34, 56, 47])(beside),
    `page 1 ${first!.route}, ${first!.rasterised} element placed as an image; rgb(${letter.join()}) in a letter, rgb(${beside.join()}) beside it`);
  const print = await scene(async ({ wenu }, id) => (await wenu.loadDesign(id)).print, state.designId);
  check("orvane print size survives import", print?.width === 5 && print.height === 7, print ? `${print.width} × ${print.height} ${print.unit}` : "none");
  check("PDF page is the physical size", pdf.box.join() === "360,504", `MediaBox ${pdf.box.join(" × ")} pt = 5 × 7 in on a 750 × 1050 canvas`);
  const title = titleOf(pdf.file);
  check("the exported file says what it is, so it still says it after it is passed on", title?.includes("not licensed for resale"), `PDF title: ${JSON.stringify(title)}`);
}

/** The colour of the example's foil, a picture that letters show. */
const isFoil = near([223, 177, 132]);

/** What the first page prints in a letter that shows a picture, and beside it. The text itself is made blue, since it has the picture's colour. */
async function throughLetters(frame: Run) {
  const { app, scene, state } = frame;
  const copy = app.vault.duplicate(state.designId)!;
  try {
    const { document } = app.vault.get(copy)!;
    const { elements } = document.pages[0]!;
    const mask = elements.find(({ clipPath }) => clipPath)!.clipPath as ElementRecord;
    const text = elements.find(({ id }) => id === mask.id)!;
    text.fill = "#0000ff";
    app.vault.updateDocument(copy, document);
    const places = await scene(placesAtLetter, String(text.id));
    const { bmp } = await renderPdf(app, (await exportPdf(frame, copy, { pages: "1" })).file, (page) => isFoil(colourAt(page, places.inside)));
    return { letter: colourAt(bmp, places.inside), beside: colourAt(bmp, places.beside) };
  } finally {
    app.vault.remove(copy);
  }
}

async function otherDesigns(frame: Run): Promise<void> {
  const { check } = frame;
  const letter = await exportPdf(frame, named(frame, "Market day flyer"));
  check("a letter design exports on letter paper", letter.box.join() === "612,792", `MediaBox ${letter.box.join(" × ")} pt = 8.5 × 11 in`);
  const kivu = named(frame, "KIVU DOLLS BIRTHDAY");
  const { fontNames } = await exportPdf(frame, kivu);
  const { all, used } = ownFonts(frame, kivu);
  check("the KIVU template carries its own fonts", all.length === 3 && used.length === 3 && used.every((name) => fontNames.includes(name)),
    `packaged: ${all.join(", ")}; embedded: ${fontNames.join(", ")}`);
  const { document } = frame.app.vault.get(kivu)!;
  const off = document.pages.flatMap(({ elements }) => elements).filter((element) => {
    const [left, top, width, height] = ["left", "top", "width", "height"].map((side) => Number(element[side] ?? 0)) as [number, number, number, number];
    return left + width * (element.scaleX ?? 1) <= 0 || top + height * (element.scaleY ?? 1) <= 0 || left >= document.width || top >= document.height;
  });
  check("the KIVU template matches orvane: nothing off the page", off.length === 0 && document.width === 750 && document.print?.width === 5, `${document.pages.length} page(s), ${document.width} × ${document.height} canvas, ${off.length} element(s) off it`);
  const tooBig = await refusal(frame, named(frame, "Market day flyer"), { paper: "letter", bleed: true, cropMarks: true });
  check("a design too big for the paper says so, and what to do", /does not fit on 8\.5 × 11 in \(Letter\).*(larger page size|turn off bleed)/s.test(tooBig ?? ""), tooBig ?? "exported");
}

async function pages(frame: Run): Promise<void> {
  const { check, state } = frame;
  const marked = await exportPdf(frame, state.designId, { pages: "1", bleed: true, cropMarks: true });
  check("bleed and crop marks size the sheet", marked.box.join() === "414,558", `MediaBox ${marked.box.join(" × ")} pt = 5.75 × 7.75 in`);
  check("a page range exports only those pages", marked.sheets === 1 && marked.exported.join() === "1", `${marked.sheets} PDF page(s): ${marked.exported.join()}`);
  const refused = await refusal(frame, state.designId, { pages: "9" });
  check("a range with no pages is refused with a reason", refused?.includes('No pages in "9"'), refused ?? "exported");
}

async function sheets(frame: Run): Promise<void> {
  const { check, state, app } = frame;
  const onLetter = async (options: PdfExportOptions) => {
    const pdf = await exportPdf(frame, state.designId, { pages: "1", paper: "letter", ...options });
    const { bmp } = await renderPdf(app, pdf.file);
    const halves = [inkEdges(bmp, 0.08, 0.46), inkEdges(bmp, 0.54, 0.92)];
    const [upper, lower] = halves;
    const lineUp = upper && lower && Math.abs(upper.left - lower.left) <= 3 && Math.abs(upper.width - lower.width) <= 3;
    return { ...pdf, ink: (from: number, to: number) => inkIn(bmp, from, to), lineUp, edges: JSON.stringify(halves) };
  };
  const one = await onLetter({});
  check("PDF on a chosen page size: the sheet is that paper, one copy centred",
    one.box.join() === "612,792" && one.copies === 1 && !one.rotated && one.ink(0.4, 0.6) > 0.1 && one.ink(0.03, 0.1) < 0.05,
    `${one.copies} copy on ${one.sheet.paper}, ink ${one.ink(0.4, 0.6).toFixed(2)} in the middle, ${one.ink(0.03, 0.1).toFixed(2)} at the top`);
  const two = await onLetter({ multiple: true });
  const shares = [two.ink(0.15, 0.4), two.ink(0.6, 0.85)];
  check("more than one to a sheet: two copies, turned to fit, ink in both halves", two.copies === 2 && two.rotated && shares.every((share) => share > 0.25),
    `${two.copies} copies, ink ${shares.map((share) => share.toFixed(2)).join(" and ")}`);
  check("the two copies line up with each other", two.lineUp, two.edges);
  const marked = await onLetter({ multiple: true, bleed: true, cropMarks: true });
  check("with bleed and trim marks the two copies still line up", marked.lineUp, marked.edges);
  const inks = [marked.ink(0.15, 0.4), marked.ink(0.6, 0.85)];
  check("two to a sheet with bleed and trim marks lands both copies on the page", marked.copies === 2 && marked.rotated && marked.box[0] === 612 && inks.every((share) => share > 0.2),
    `${marked.copies} copies, ink ${inks.map((share) => share.toFixed(2)).join(" and ")}`);

  // One name begins another, and one is defined elsewhere.
  const drawing = '<clipPath id="CLIP_1"/><filter id="SVGID_11"/><pattern id="SVGID_1"/><g clip-path="url(#CLIP_1)" style="filter: url(#SVGID_11)"><rect fill="url(#SVGID_1)"/></g><use xlink:href="#CLIP_1"/><a href="#elsewhere"/>';
  const named = (copy: string, where: RegExp) => [...copy.matchAll(where)].map(([, name]) => name!);
  const [first, second] = ["__p0c0", "__p0c1"].map((copy) => namespaceIds(drawing, copy)) as [string, string];
  const [ids, others] = [named(first, / id="([^"]*)"/g), named(second, / id="([^"]*)"/g)];
  const lost = named(second, /(?:url\(|href=")#([^")]*)/g).filter((name) => !others.includes(name));
  check("two copies of a drawing never share a clip path or gradient by name", others.join() === "CLIP_1__p0c1,SVGID_11__p0c1,SVGID_1__p0c1" && !ids.some((id) => others.includes(id)) && lost.join() === "elsewhere",
    JSON.stringify({ first: ids, second: others }));
}

async function background(frame: Run): Promise<void> {
  const { check, app } = frame;
  const page = { background: "#e53838", elements: [] };
  const { id, document } = app.vault.createDesign({ name: "Selftest red pages", width: 750, height: 1050, print: { width: 5, height: 7, unit: "in" } });
  try {
    app.vault.updateDocument(id, { ...document, pages: [1, 2].map((page_num) => ({ ...document.pages[0]!, ...page, page_num })) });
    const { file } = await exportPdf(frame, id, { paper: "letter", multiple: true });
    const found = findCopies(file, { width: 7, height: 5 });
    const copies = found.flatMap((sheet) => sheet.copies);
    const places = found.map((sheet) => sheet.copies.map(({ left, top }) => `${left},${top}`).join(" "));
    check("every copy of a two-page design lands in the same place on every sheet", found.length === 2 && copies.length === 4 && places[0] === places[1], places.join(" | "));

    const colours = [];
    for (const background of [true, false]) colours.push(pageColour((await renderPdf(app, (await exportPdf(frame, id, { pages: "1", background })).file)).bmp));
    const [inked, paper] = colours as [ReturnType<typeof pageColour>, ReturnType<typeof pageColour>];
    check("including the background colour prints it; leaving it out prints paper", inked.red > 200 && inked.green < 80 && Math.min(paper.red, paper.green, paper.blue) > 230,
      JSON.stringify({ with: inked, without: paper }));
  } finally {
    app.vault.remove(id);
  }
}
