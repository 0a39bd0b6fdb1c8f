/** PNG and JPEG files, pixel by pixel: their size, what is see-through, and the looks of pictures. */
import { readFileSync } from "node:fs";
import { basename } from "node:path";
import type { ImageExportOptions } from "@wenucraft/bridge";
import type { ElementRecord } from "@wenucraft/design-format";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";
import { type Bitmap, type Colour, colourAt, differenceOf, near } from "../measure/bitmap";
import { jpegSize, pngSize } from "../measure/files";
import { countIn, decode, exportWith, renderPdf } from "../measure/outputs";

const checks = [
  "PNG at 300 DPI of the print size",
  "JPG at 150 DPI",
  "a page range for images",
  "screen designs export by multiples",
  "transparent PNG leaves out the page colour",
  '"in download" cuts out only in a transparent PNG',
  "transparent areas are white in a JPG",
  "an extra stroke is really drawn, in what the app exports",
  "an extra shadow is really drawn, in what the app exports",
  "a missing clip does not hang the render",
  "PNG export: SVGs whole, resized and rotated",
  "PNG export: gradient on PNG and JPG",
  "PNG export: stroke on PNG and JPG",
  "PNG export: gradient and stroke together",
  "JPEG export: SVGs whole, resized and rotated",
  "JPEG export: gradient on PNG and JPG",
  "JPEG export: stroke on PNG and JPG",
  "JPEG export: gradient and stroke together",
  "PDF export keeps the page vector and places the pictures",
] as const;
type Run = FrameOf<typeof checks>;

export const rasters: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    await sizes(frame);
    await transparency(frame);
    await layers(frame);
    await missingClip(frame);
    await looks(frame);
  },
};

const exportImage = async ({ scene }: Run, id: string, options: ImageExportOptions) => {
  const { files } = (await scene(({ wenu }, id, options) => wenu.exportImage(id, options), id, options))!;
  return { files, bytes: readFileSync(files[0]!) };
};

/** Makes a design of this size for as long as `work` runs. */
async function withDesign<T>({ app }: Run, size: { name: string; width: number; height: number }, page: { background: string; elements: ElementRecord[] }, work: (id: string) => Promise<T>): Promise<T> {
  const { id, document } = app.vault.createDesign(size);
  try {
    app.vault.updateDocument(id, { ...document, pages: [{ ...document.pages[0]!, ...page }] });
    return await work(id);
  } finally {
    app.vault.remove(id);
  }
}

async function sizes(frame: Run): Promise<void> {
  const { check, state, app } = frame;
  const png = await exportImage(frame, state.designId, { format: "png", dpi: 300 });
  check("PNG at 300 DPI of the print size", pngSize(png.bytes).join() === "1500,2100" && png.files.length === 5, `${pngSize(png.bytes).join(" × ")} px per page, ${png.files.length} page(s)`);
  const jpg = await exportImage(frame, state.designId, { format: "jpeg", dpi: 150, pages: "1" });
  check("JPG at 150 DPI", jpegSize(jpg.bytes)?.join() === "750,1050", `${jpegSize(jpg.bytes)?.join(" × ") ?? "?"} px, ${Math.round(jpg.bytes.length / 1024)}KB`);
  const { files } = await exportImage(frame, state.designId, { format: "png", scale: 1, pages: "1, 3" });
  const names = files.map((file) => basename(file));
  check("a page range for images", names.length === 2 && names[0]!.endsWith("-p1.png") && names[1]!.endsWith("-p3.png"), names.join(", "));
  const screen = app.vault.list({ limit: 100 }).find(({ width, height }) => width === 1200 && height === 1200)!;
  const [width] = pngSize((await exportImage(frame, screen.id, { format: "png", scale: 2 })).bytes);
  check("screen designs export by multiples", width === 2400, `2× = ${width} px wide`);
}

async function transparency(frame: Run): Promise<void> {
  const { check, app } = frame;
  await withDesign(frame, { name: "Selftest cut-out", width: 300, height: 300 }, { background: "#ffffff", elements: [] }, async (id) => {
    const normal = await exportWith(frame, id, true, false);
    const plain = await exportWith(frame, id, false, true);
    const cut = await exportWith(frame, id, true, true);
    check("transparent PNG leaves out the page colour", plain.cornerAlpha === 0 && normal.cornerAlpha === 255 && normal.cornerRed > 240,
      `corner alpha ${normal.cornerAlpha} normally, ${plain.cornerAlpha} transparent`);
    const clear = [normal, plain, cut].map(({ clearInSquare }) => clearInSquare);
    check('"in download" cuts out only in a transparent PNG', clear[0] === 0 && clear[1] === 0 && clear[2]! > 500, `clear pixels in the square: ${clear.join(", ")}`);
  });
  const blank = { background: "", elements: [{ type: "rect", id: "box", left: 100, top: 100, width: 50, height: 50, fill: "#0000ff" }] };
  await withDesign(frame, { name: "Selftest no colour", width: 200, height: 200 }, blank, async (id) => {
    const corner = async (options: ImageExportOptions) => [...(await decode(app, (await exportImage(frame, id, { ...options, scale: 1 })).bytes)).bytes.slice(0, 4)];
    const [clear, png, jpg] = [await corner({ format: "png", transparent: true }), await corner({ format: "png" }), await corner({ format: "jpeg" })];
    // As in a PNG that isn't to be transparent.
    const isWhite = [png, jpg].every((colour) => colour.every((channel) => channel > 245));
    check("transparent areas are white in a JPG", clear[3] === 0 && isWhite, `transparent PNG corner alpha ${clear[3]}, else bgr(${png.slice(0, 3).join()}), JPG corner bgr(${jpg.slice(0, 3).join()})`);
  });
}

async function layers(frame: Run): Promise<void> {
  const { check, app } = frame;
  await withDesign(frame, { name: "Selftest layers", width: 400, height: 200 }, { background: "#ffffff", elements: [] }, async (id) => {
    const red = (r: number, g: number, b: number) => r > 180 && g < 70 && b < 70;
    const green = (r: number, g: number, b: number) => g > 150 && r < 90 && b < 90;
    const strokes = [await countIn(app, id, [], null, red), await countIn(app, id, [{ color: "#ff0000", width: 24, opacity: 1 }], null, red)];
    check("an extra stroke is really drawn, in what the app exports", strokes[0] === 0 && strokes[1]! > 1000, `red pixels: ${strokes[0]} without it, ${strokes[1]} with it`);
    const shadow = { color: "#00cc00", angle: 0, distance: 18, blur: 0, opacity: 1 };
    const shadows = [await countIn(app, id, [], [], green), await countIn(app, id, [], [shadow], green)];
    check("an extra shadow is really drawn, in what the app exports", shadows[0] === 0 && shadows[1]! > 200, `green pixels: ${shadows[0]} without it, ${shadows[1]} with it`);
  });
}

async function missingClip(frame: Run): Promise<void> {
  const clip = {
    type: "image", id: "lost", src: "", videoSrc: `assets/images/${"0".repeat(64)}.mp4`, left: 50, top: 50, width: 320, height: 240,
    zunElementType: "image", zunMineType: "video/mp4", zunCurrentTime: 0.1,
  };
  await withDesign(frame, { name: "Selftest missing clip", width: 400, height: 400 }, { background: "#ffffff", elements: [clip] }, async (id) => {
    const started = Date.now();
    const error = await exportImage(frame, id, { format: "png", scale: 1 }).then(() => null, (reason: Error) => reason.message);
    frame.check("a missing clip does not hang the render", !error, error ?? `rendered without it in ${((Date.now() - started) / 1000).toFixed(1)} s`);
  });
}

const greenish = ([red, green]: Colour) => green > 150 && red < 120;
const reddish = ([red, green]: Colour) => red > 150 && green < 120;
const black = (colour: Colour) => colour.every((channel) => channel < 50);
const magenta = near([255, 0, 255]);

/** Points of the page of pictures, and what is to be seen there. */
const LOOKS: Record<string, [x: number, y: number, colour: (colour: Colour) => boolean][]> = {
  "SVGs whole, resized and rotated": [[215, 115, magenta], [592, 162, magenta]],
  "gradient on PNG and JPG": [[40, 260, greenish], [120, 260, reddish], [22, 202, near([255, 255, 255], 12)], [25, 445, greenish], [135, 445, reddish]],
  "stroke on PNG and JPG": [[268, 214, black], [268, 268, near([34, 85, 255])], [204, 453, black], [268, 453, near([136, 136, 136])]],
  "gradient and stroke together": [[448, 214, black], [420, 268, greenish], [384, 453, black], [395, 453, greenish]],
};

async function looks(frame: Run): Promise<void> {
  const { scene, check, app } = frame;
  await withDesign(frame, { name: "Selftest pictures", width: 900, height: 600 }, { background: "#ffffff", elements: [] }, async (id) => {
    await scene(async ({ wenu }, id) => {
      const draw = async (type: string, width: number, height: number, paint: (ctx: CanvasRenderingContext2D) => void) => {
        const canvas = Object.assign(document.createElement("canvas"), { width, height });
        paint(canvas.getContext("2d")!);
        const blob = await new Promise<Blob | null>((done) => canvas.toBlob(done, type, 0.95));
        return (await wenu.addAssetBytes(id, new Uint8Array(await blob!.arrayBuffer()), type === "image/png" ? "png" : "jpg")).ref;
      };
      const png = await draw("image/png", 120, 120, (ctx) => {
        ctx.fillStyle = "#2255ff";
        ctx.arc(60, 60, 50, 0, 7);
        ctx.fill();
      });
      const jpg = await draw("image/jpeg", 120, 90, (ctx) => {
        ctx.fillStyle = "#888888";
        ctx.fillRect(0, 0, 120, 90);
      });
      const markup = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 100"><rect width="200" height="100" fill="#ffcc00"/><rect width="10" height="10" fill="#ff0000"/><rect x="190" y="90" width="10" height="10" fill="#ff00ff"/></svg>';
      const { ref: svg } = await wenu.addAssetBytes(id, new TextEncoder().encode(markup), "svg");

      const gradient = { gradientChecked: true, gradientStyle: "linear", gradientStartColor: "#ff0000", gradientEndColor: "#00ff00", gradientAngle: 0, gradientOpacity: 1 };
      const stroke = { strokeChecked: true, strokeValue: 8, strokeColor: "#000000" };
      const picture = (src: string, left: number, top: number, width: number, height: number, zunStyles: object = {}, own: object = {}) => ({
        type: "image", id: `${left}-${top}`, src, left, top, width, height, zunElementType: "image", zunStyles, ...("strokeChecked" in zunStyles && { strokeWidth: 16 }), ...own,
      });
      const drawn = { zunMineType: "image/svg+xml" };
      const elements = [
        picture(svg, 20, 20, 200, 100, {}, drawn), picture(svg, 300, 20, 300, 150, {}, drawn), picture(svg, 650, 30, 200, 100, {}, { ...drawn, angle: 10, opacity: 0.9 }),
        picture(png, 20, 200, 120, 120, gradient), picture(png, 200, 200, 120, 120, stroke), picture(png, 380, 200, 120, 120, { ...gradient, ...stroke }),
        picture(jpg, 20, 400, 120, 90, gradient), picture(jpg, 200, 400, 120, 90, stroke), picture(jpg, 380, 400, 120, 90, { ...gradient, ...stroke }),
      ];
      const design = await wenu.loadDesign(id);
      await wenu.saveDesign(id, { ...design, pages: [{ ...design.pages[0]!, elements }] });
    }, id);

    const pictureAs = async (format: "png" | "jpeg") => decode(app, (await exportImage(frame, id, { format, scale: 1 })).bytes);
    const pictures = { png: await pictureAs("png"), jpeg: await pictureAs("jpeg") };
    const apart = differenceOf(pictures.png, pictures.jpeg);
    for (const format of ["png", "jpeg"] as const) {
      const { width, bytes } = pictures[format];
      const at = (x: number, y: number): Colour => [2, 1, 0].map((channel) => bytes[(y * width + x) * 4 + channel]!) as Colour;
      for (const [look, points] of Object.entries(LOOKS)) {
        const wrong = points.filter(([x, y, isRight]) => !isRight(at(x, y))).map(([x, y]) => `${x},${y} is rgb(${at(x, y).join()})`);
        let turned = 0;
        if (look.startsWith("SVGs")) {
          for (let y = 20; y < 200; y += 1) for (let x = 630; x < 890; x += 1) if (near([255, 0, 255], 70)(at(x, y))) turned += 1;
          if (turned <= 20) wrong.push("the turned one lacks its corner");
        }
        if (format === "jpeg" && apart > 0.6) wrong.push(`the page differs from the PNG by ${apart.toFixed(2)} on average`);
        check(`${format.toUpperCase()} export: ${look}` as (typeof checks)[number], wrong.length === 0, wrong.join("; "));
      }
    }
    const pdf = (await scene(({ wenu }, id) => wenu.exportPdf(id), id))!;
    const wrongIn = (page: Bitmap) => Object.values(LOOKS).flat().filter(([x, y, isRight]) => !isRight(colourAt(page, { x: x / 900, y: y / 600 })));
    const wrong = wrongIn((await renderPdf(app, pdf.files[0]!, (page) => wrongIn(page).length === 0)).bmp);
    check("PDF export keeps the page vector and places the pictures", pdf.pages.every(({ route }) => route === "vector") && wrong.length === 0,
      `${pdf.pages.map(({ route }) => route).join()}, not as drawn at ${wrong.map(([x, y]) => `${x},${y}`).join(" ") || "no place"}`);
  });
}
