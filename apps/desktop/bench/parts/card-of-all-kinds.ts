/*
 * Builds the design that the PDF and SVG measurements write. The costly part happens once, when a
 * photo is drawn in a hidden window and stored with the font; the function that comes back then
 * makes a document of any length without drawing again.
 */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type { PageDesign } from "@wenucraft/bridge";
import type { ElementRecord } from "@wenucraft/design-format";
import { bytesOfDataUrl } from "../../src/exports/render-window";
import { documentOf } from "../../tests/designs";
import { type ExportStudio, pageForm } from "../../tests/exporting";

/**
 * Ties the text to its font: the textbox names it as its family, and `fontUrls` has the stored
 * file under the same key.
 */
export const FONT = "zunFont0123456789abcdef01234567";

/** A card for print whose pages, as many as are asked for, hold a text, a photograph and a gradient. */
export async function cardOfAllKinds(studio: ExportStudio): Promise<(pages: number) => PageDesign> {
  const page = pageOfAllKinds(studio.store("photo.jpg", await takePhoto(studio)));
  const font = readFileSync(createRequire(import.meta.url).resolve("@fontsource/great-vibes/files/great-vibes-latin-400-normal.woff"));
  const fontUrls = { [FONT]: studio.store("font.woff", font) };
  // Every page is the same list of elements, so ten pages still refer to one stored photo. The
  // measurement of a PDF's size relies on that.
  return (pages) => pageForm(documentOf("Card", Array.from({ length: pages }, () => page), { print: { width: 5, height: 7, unit: "in" } }), { fontUrls });
}

/** Soft colours with a grain, at the resolution of print. */
async function takePhoto(studio: ExportStudio): Promise<Buffer> {
  const window = await studio.shell.createWindow({ visible: false, width: 100, height: 100 });
  // Each fourth byte is the alpha value and becomes 255. The others swing by 100 around 128 and
  // get a grain of 0 to 12, so they stay between 28 and 240 and nothing is clipped. The picture
  // comes back as a data URL, because an evaluation can hand over a string.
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
  // The gradient runs from 0 to 400, the full width of the rectangle that it fills. The photo
  // above it shrinks from 1200 × 800 to 360 × 240 and ends at 440, clear of the rectangle's top at
  // 480.
  const fill = { type: "linear", gradientUnits: "pixels", coords: { x1: 0, y1: 0, x2: 400, y2: 0 }, colorStops: [{ offset: 0, color: "#ffcc00" }, { offset: 1, color: "#cc0066" }] };
  return [
    { type: "rect", left: 50, top: 480, width: 400, height: 160, strokeWidth: 0, fill },
    { type: "image", src, left: 50, top: 200, width: 1200, height: 800, scaleX: 0.3, scaleY: 0.3, strokeWidth: 0 },
    { type: "textbox", text: "Come and celebrate", fontFamily: FONT, left: 50, top: 60, width: 400, fontSize: 60, fill: "#224466", strokeWidth: 0 },
  ];
}
