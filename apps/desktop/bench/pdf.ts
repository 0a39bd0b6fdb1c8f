import { execFileSync } from "node:child_process";
import { readFileSync, writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import type { ElementRecord } from "@wenucraft/design-format";
import { compare, type Figure } from "../../../canvas-engine/bench/parts/measure";
import { exportDesignPdf } from "../src/exports/pdf/export-design-pdf";
import { bytesOfDataUrl, openAhead, windowSizeFor, withRenderWindow } from "../src/exports/render-window";
import { documentOf } from "../tests/designs";
import { type ExportStudio, openStudio, pageForm } from "../tests/exporting";

const ROUNDS = 7;
const FONT = "zunFont0123456789abcdef01234567";

export async function bench(): Promise<Figure[]> {
  const studio = await openStudio();
  try {
    const page = pageOfAllKinds(studio.store("photo.jpg", await takePhoto(studio)));
    const font = readFileSync(createRequire(import.meta.url).resolve("@fontsource/great-vibes/files/great-vibes-latin-400-normal.woff"));
    const fontUrls = { [FONT]: studio.store("font.woff", font) };
    const design = (pages: number) => pageForm(documentOf("Card", Array.from({ length: pages }, () => page), { print: { width: 5, height: 7, unit: "in" } }), { fontUrls });
    const write = (pages: number) => exportDesignPdf({ ...studio, doc: design(pages), outFile: join(studio.folder, "card.pdf"), options: {} });

    const tenfold = await compare(() => write(10), () => write(1), ROUNDS);
    const [ten, one] = [await write(10), await write(1)];
    return [
      { name: "each further page of a PDF against a PDF of one page", ratio: (tenfold - 1) / 9, limit: 0.8 },
      { name: "size of a PDF with one picture on ten pages against one page", ratio: ten.bytes / one.bytes, limit: 1.5 },
      ...(await besideInkscape(studio, design(1), () => write(1))),
    ];
  } finally {
    await studio.close();
  }
}

/** Soft colours with a grain, at the resolution of print. */
async function takePhoto(studio: ExportStudio): Promise<Buffer> {
  const window = await studio.shell.createWindow({ visible: false, width: 100, height: 100 });
  const url = await window.evaluate<string>(`(() => {
    const canvas = new OffscreenCanvas(1200, 800);
    const photo = new ImageData(1200, 800);
    photo.data.forEach((_, i) => (photo.data[i] = i % 4 === 3 ? 255 : 128 + 100 * Math.sin(i / 4e5 + (i % 4)) + ((i * 7919) % 13)));
    canvas.getContext("2d").putImageData(photo, 0, 0);
    return canvas.convertToBlob({ type: "image/jpeg" }).then((blob) => new Promise((resolve) => {
      const reader = new FileReader();
      reader.onload = () => resolve(reader.result);
      reader.readAsDataURL(blob);
    }));
  })()`);
  await window.destroy();
  return bytesOfDataUrl(url);
}

/** A text, a picture and a gradient. */
function pageOfAllKinds(src: string): ElementRecord[] {
  const fill = { type: "linear", gradientUnits: "pixels", coords: { x1: 0, y1: 0, x2: 400, y2: 0 }, colorStops: [{ offset: 0, color: "#ffcc00" }, { offset: 1, color: "#cc0066" }] };
  return [
    { type: "rect", left: 50, top: 480, width: 400, height: 160, strokeWidth: 0, fill },
    { type: "image", src, left: 50, top: 200, width: 1200, height: 800, scaleX: 0.3, scaleY: 0.3, strokeWidth: 0 },
    { type: "textbox", text: "Come and celebrate", fontFamily: FONT, left: 50, top: 60, width: 400, fontSize: 60, fill: "#224466", strokeWidth: 0 },
  ];
}

/** The same page's SVG, turned into a PDF by a program that people would use without this app. */
async function besideInkscape(studio: ExportStudio, doc: PageDesign, write: () => Promise<unknown>): Promise<Figure[]> {
  const inkscape = (...args: string[]) => execFileSync("inkscape", args, { stdio: "ignore" });
  try {
    inkscape("--version");
  } catch {
    return [];
  }
  const svg = await withRenderWindow(studio, windowSizeFor(doc), async (render) => {
    await render.drawPage(doc, 0);
    return render.call("toSVG", [{ width: "5in", height: "7in" }]);
  });
  const file = join(studio.folder, "card.svg");
  writeFileSync(file, svg.replaceAll("wenu://vault", studio.folder));
  const ratio = await compare(write, () => inkscape(file, "--export-type=pdf", `--export-filename=${join(studio.folder, "other.pdf")}`), ROUNDS, async () => {
    // As while a person chooses the file.
    openAhead(studio);
    await new Promise((done) => setTimeout(done, 700));
  });
  return [{ name: "a PDF of one page against Inkscape", ratio, limit: 1 }];
}
