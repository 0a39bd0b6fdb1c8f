/** Turns what the app exports into numbers that a check can judge. */
import { copyFileSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import type { DesignDocument, ElementRecord } from "@wenucraft/design-format";
import type { App } from "../../app";
import { resolveDesign } from "../../page-form/resolve-design";
import type { Frame } from "../frame";
import { type Bitmap, showsPage } from "./bitmap";

/** Page 1 of the open design, saved and exported. */
export async function pngOf({ app, scene, state }: Frame): Promise<Bitmap> {
  const written = await scene(async ({ save, wenu }, id) => (await save(), wenu.exportImage(id, { format: "png", scale: 1, pages: "1" })), state.designId);
  return decode(app, readFileSync(written!.files[0]!));
}

/** The pixels that `hit` accepts on a page with one text in these stroke and shadow layers. */
export async function countIn(app: App, testDesign: string, strokes: object[], shadows: object[] | null, hit: (red: number, green: number, blue: number) => boolean): Promise<number> {
  const folder = mkdtempSync(join(tmpdir(), "wenu-layers-"));
  try {
    const doc = withLayer(app, testDesign, strokes, shadows);
    const { files } = await app.exporters.exportDesignImages({ shell: app.shell, doc, rendererHtml: app.places.RENDERER_HTML, outDir: folder, baseName: "probe", format: "png", scale: 1 });
    const { bytes } = await decode(app, readFileSync(files[0]!));
    let count = 0;
    for (let i = 0; i < bytes.length; i += 4) if (hit(bytes[i + 2]!, bytes[i + 1]!, bytes[i]!)) count += 1;
    return count;
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}

/** Puts one text with these layers on the test design's first page. */
export function withLayer(app: App, testDesign: string, strokes: object[], shadows: object[] | null): PageDesign {
  const { document } = app.vault.get(testDesign)!;
  const shadow = shadows && { shadowChecked: true, shadowColor: "#0000ff", shadowAngle: 0, shadowDistance: 0, shadowBlur: 0, shadowLayers: shadows };
  const probe = {
    type: "textbox", id: "layer-probe", zunElementType: "text", text: "Hello", fontFamily: "Arial", left: 40, top: 60, width: 320, fontSize: 60,
    fill: "#000000", stroke: "#000000", strokeWidth: 4, paintFirst: "stroke",
    zunStyles: { strokeChecked: true, strokeValue: 4, strokeColor: "#000000", strokeLayers: strokes, ...shadow },
  };
  Object.assign(document.pages[0]!, { background: "#ffffff", elements: [probe] });
  app.vault.updateDocument(testDesign, document);
  return resolveDesign(app.vault, testDesign)!;
}

/** How a text cuts through a square in a download, with the page's colour or without. */
export async function exportWith({ app, scene }: Frame, testDesign: string, cutOut: boolean, transparent: boolean): Promise<{ clearInSquare: number; cornerAlpha: number; cornerRed: number }> {
  const elements: ElementRecord[] = [
    { type: "rect", id: "cut_rect", left: 50, top: 50, width: 200, height: 200, fill: "#0000ff", zunElementType: "shape" },
    {
      type: "textbox", id: "cut_text", text: "HELLO", left: 55, top: 115, width: 190, fontSize: 64, fontWeight: "bold", fontFamily: "Arial", fill: "#000000", zunElementType: "text",
      ...(cutOut && { globalCompositeOperationInDownload: "destination-out" }),
    },
  ];
  const pages: DesignDocument["pages"] = [{ page_num: 1, background: "#ff0000", elements }];
  const file = await scene(async ({ wenu }, id, pages, transparent) => {
    await wenu.saveDesign(id, { ...(await wenu.loadDesign(id)), pages });
    return (await wenu.exportImage(id, { format: "png", scale: 1, transparent }))!.files[0]!;
  }, testDesign, pages, transparent);
  const { width, bytes } = await decode(app, readFileSync(file));
  const at = (x: number, y: number) => (y * width + x) * 4;
  let clearInSquare = 0;
  for (let y = 60; y < 240; y += 1) for (let x = 60; x < 240; x += 1) if (bytes[at(x, y) + 3]! < 20) clearInSquare += 1;
  return { clearInSquare, cornerAlpha: bytes[at(5, 5) + 3]!, cornerRed: bytes[at(5, 5) + 2]! };
}

export interface PdfCapture {
  size: { width: number; height: number };
  bmp: Bitmap;
  png(): Uint8Array;
}

/** The first page of a PDF as a PDF viewer shows it. */
export async function renderPdf(app: App, file: string, isWhole?: Wanted): Promise<PdfCapture> {
  // A page may show files of its own folder only.
  const folder = mkdtempSync(join(tmpdir(), "wenu-pdfview-"));
  copyFileSync(file, join(folder, "sheet.pdf"));
  const html = join(folder, "index.html");
  const style = "html,body{margin:0;height:100%;background:#808080}embed{display:block;width:100%;height:100%}";
  writeFileSync(html, `<!doctype html><style>${style}</style><embed type="application/pdf" src="sheet.pdf#toolbar=0&navpanes=0&scrollbar=0&view=Fit">`);
  const window = await app.shell.createWindow({ visible: false, width: 600, height: 780 });
  try {
    await window.loadFile(html);
    const { png, bmp } = await standingStill(() => window.capture(), app, isWhole);
    return { size: { width: bmp.width, height: bmp.height }, bmp, png: () => png };
  } finally {
    await window.destroy();
    rmSync(folder, { recursive: true, force: true });
  }
}

/** An SVG file as a browser shows it by itself. */
export async function drawSvg(app: App, file: string): Promise<Bitmap> {
  const window = await app.shell.createWindow({ visible: false, width: 800, height: 1100 });
  try {
    await window.loadFile(file);
    // What the browser says of a damaged file is no drawing.
    await window.evaluate('document.querySelector("parsererror") && document.documentElement.remove()');
    return (await standingStill(() => window.capture(), app)).bmp;
  } finally {
    await window.destroy();
  }
}

/** What a page shows once it is whole; one that never does is answered as it is. */
type Wanted = (page: Bitmap) => boolean;

/**
 * The viewer doesn't say when it has drawn: it has once it shows a page, and the same picture three times.
 * On a busy computer, it may rest that long before it comes to the pictures.
 */
async function standingStill(capture: () => Promise<Uint8Array>, app: App, isWhole: Wanted = () => true): Promise<{ png: Uint8Array; bmp: Bitmap }> {
  let [png, same] = [await capture(), 0];
  let last: { png: Uint8Array; bmp: Bitmap } | undefined;
  for (const end = Date.now() + 60_000; Date.now() < end; ) {
    await new Promise((done) => setTimeout(done, 250));
    const next = await capture();
    same = Buffer.compare(png, next) === 0 ? same + 1 : 0;
    png = next;
    if (same < 2) continue;
    const bmp = await decode(app, png);
    if (!showsPage(bmp)) continue;
    last = { png, bmp };
    if (isWhole(bmp)) return last;
  }
  if (last) return last;
  throw new Error("the PDF was not shown within a minute");
}

export async function decode(app: App, file: Uint8Array): Promise<Bitmap> {
  const picture = await app.shell.images.decode(file);
  if (!picture) throw new Error("the exported file is no picture");
  const { width, height, rgba } = picture;
  const bytes = Uint8Array.from(rgba);
  for (let i = 0; i < bytes.length; i += 4) [bytes[i], bytes[i + 2]] = [rgba[i + 2]!, rgba[i]!];
  return { width, height, bytes };
}
