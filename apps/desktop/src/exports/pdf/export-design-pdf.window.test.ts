import { execFileSync } from "node:child_process";
import { randomFillSync } from "node:crypto";
import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";
import type { DesignDocument, ElementRecord } from "@wenucraft/design-format";
import { PNG } from "pngjs";
import { afterAll, beforeAll, expect, test } from "vitest";
import { documentOf } from "../../../tests/designs";
import { type ExportStudio, openStudio, pageForm } from "../../../tests/exporting";
import { asFromPhone, SECRET } from "../../../tests/photos";
import type { PdfJob } from "../exporters";
import { exportDesignImages } from "../images";
import { exportDesignPdf } from "./export-design-pdf";

const LORA = "zunFont0123456789abcdef01234567";
const WIDE = { width: 500, height: 700, print: { width: 5, height: 7, unit: "in" as const } };

let studio: ExportStudio;
let fontUrls: Record<string, string>;
let photo: string;

beforeAll(async () => {
  studio = await openStudio();
  const file = createRequire(import.meta.url).resolve("@fontsource/great-vibes/files/great-vibes-latin-400-normal.woff");
  fontUrls = { [LORA]: studio.store("font.woff", readFileSync(file)) };
  const halves = new PNG({ width: 60, height: 60 });
  halves.data.forEach((_, i) => (halves.data[i] = i % 4 === 3 ? 255 : (i % 4 === 0) === (i / 4) % 60 < 30 ? 220 : 40));
  photo = studio.store("photo.png", PNG.sync.write(halves));
});
afterAll(() => studio.close());

const design = (pages: ElementRecord[][], more: Partial<DesignDocument> = {}) => pageForm(documentOf("Card", pages, { ...WIDE, ...more }), { fontUrls });

async function exportPdf(doc: ReturnType<typeof design>, options: PdfJob["options"] = {}, rendererHtml = studio.rendererHtml) {
  const outFile = join(studio.folder, "out.pdf");
  return exportDesignPdf({ ...studio, rendererHtml, doc, outFile, options });
}

const tool = (name: string, ...args: string[]) => execFileSync(name, args, { cwd: studio.folder, encoding: "utf8" });

const read = (name: string) => PNG.sync.read(readFileSync(join(studio.folder, name)));

function printed(page: number, dpi: number): PNG {
  tool("pdftoppm", "-png", "-r", `${dpi}`, "-f", `${page}`, "-singlefile", "out.pdf", "page");
  return read("page.png");
}

const colourAt = ({ width, data }: PNG, x: number, y: number) => [...data.subarray(4 * (y * width + x), 4 * (y * width + x) + 3)];

/** Pixels in a thousand that differ clearly. */
function difference(a: PNG, b: (x: number, y: number) => number[]): number {
  let pixels = 0;
  for (let y = 0; y < a.height; y++) {
    for (let x = 0; x < a.width; x++) {
      const other = b(x, y);
      if (colourAt(a, x, y).some((value, channel) => Math.abs(value - other[channel]!) > 50)) pixels++;
    }
  }
  return (1000 * pixels) / (a.width * a.height);
}

const text = { type: "textbox", text: "Fête à Zoë", fontFamily: LORA, left: 60, top: 60, width: 380, fontSize: 80, fill: "#224466", strokeWidth: 0 };
const picture = (more: object = {}) => ({ type: "image", src: photo, left: 100, top: 250, width: 60, height: 60, scaleX: 3, scaleY: 3, strokeWidth: 0, ...more });
const outline = { strokeChecked: true, strokeValue: 6, strokeColor: "#00aa44" };
const gradient = { type: "linear", gradientUnits: "pixels", coords: { x1: 0, y1: 0, x2: 400, y2: 0 }, colorStops: [{ offset: 0, color: "#ffcc00" }, { offset: 1, color: "#cc0066" }] };
const band = { type: "rect", left: 50, top: 480, width: 400, height: 160, strokeWidth: 0, fill: gradient };
const round = { type: "circle", radius: 30, left: -30, top: -30, strokeWidth: 0 };

test("text stays text in its own font, and the page looks as its PNG does", async () => {
  const members = [picture({ left: -150, top: -100, opacity: 0.5, angle: 10, zunStyles: outline }), { ...band, left: 0, top: -60, width: 100 }];
  const doc = design([
    [text, band, picture({ opacity: 0.5, angle: 20, left: 200, zunStyles: outline })],
    [{ ...text, shadow: { color: "#00000080", blur: 4, offsetX: 6, offsetY: 6 } }, { type: "group", left: 40, top: 250, width: 400, height: 240, angle: 5, opacity: 0.7, objects: members }, { ...text, top: 560, stroke: { type: "pattern", source: photo, repeat: "repeat" }, strokeWidth: 8 }],
  ]);
  const result = await exportPdf(doc);
  expect(result).toMatchObject({ pages: [{ page: 1, route: "vector" }, { page: 2, route: "vector" }], fontNames: ["GreatVibes-Regular"], copies: 1, exported: [1, 2], sheet: { paper: "the design size" } });
  // On the second page it casts a shadow.
  for (const page of ["1", "2"]) expect(tool("pdftotext", "-f", page, "-l", page, "out.pdf", "-")).toContain("Fête à Zoë");
  expect(tool("pdffonts", "out.pdf")).toMatch(/GreatVibes-Regular .* yes yes yes/);
  expect(tool("pdfinfo", "out.pdf")).toMatch(/Title: +Card\n[\s\S]*Pages: +2\n[\s\S]*Page size: +360 x 504 pts/);

  await exportDesignImages({ ...studio, doc, outDir: studio.folder, baseName: "card", format: "png" });
  for (const page of [1, 2]) {
    const png = read(`card-p${page}.png`);
    const pdf = printed(page, 100);
    expect([pdf.width, pdf.height]).toEqual([500, 700]);
    expect(difference(png, (x, y) => colourAt(pdf, x, y))).toBeLessThan(12);
  }
});

test("bold letters with a gradient, or an outline in one, are shapes, or a picture where their font has no file, and are found all the same", async () => {
  const bold = { ...text, fontWeight: "bold", fill: gradient };
  const outlined = { ...bold, fill: "#224466", stroke: gradient, strokeWidth: 12, strokeLineJoin: "round", paintFirst: "stroke" };
  const doc = design([[bold], [{ ...bold, fontFamily: "serif" }], [outlined]]);
  await exportPdf(doc);
  await exportDesignImages({ ...studio, doc, outDir: studio.folder, baseName: "bold", format: "png" });
  for (const page of [1, 2, 3]) {
    const pdf = printed(page, 100);
    expect(difference(read(`bold-p${page}.png`), (x, y) => colourAt(pdf, x, y))).toBeLessThan(12);
    expect(tool("pdftotext", "-f", `${page}`, "-l", `${page}`, "out.pdf", "-")).toContain("Fête à Zoë");
  }
  expect(tool("pdfimages", "-list", "out.pdf").split("\n").slice(2, -1).map((line) => line.trim().split(/\s+/)[0])).toEqual(["2", "2"]);
});

test("photos go in as photos: as they are, or adjusted with all the pixels that are printed, and without their notes", async () => {
  await exportDesignImages({ ...studio, doc: design([[text, band, picture()]]), outDir: studio.folder, baseName: "photo", format: "jpeg", scale: 4 });
  const jpeg = readFileSync(join(studio.folder, "photo.jpg"));
  const upright = { type: "image", src: studio.store("upright.jpg", asFromPhone(jpeg)), left: 20, top: 20, width: 2000, height: 2800, scaleX: 0.1, scaleY: 0.1, strokeWidth: 0 };
  const turned = { ...upright, src: studio.store("turned.jpg", asFromPhone(jpeg, 6)), left: 20, top: 340, width: 2800, height: 2000, clipPath: { type: "circle", radius: 900, left: -900, top: -900, strokeWidth: 0 } };
  const adjusted = { filters: [{ type: "Brightness", brightness: 0.2 }] };
  const doc = design([[upright, turned, { ...upright, ...adjusted, left: 260, opacity: 0.6 }, { ...turned, ...adjusted, clipPath: undefined, left: 320, scaleX: 0.05, scaleY: 0.05, angle: 10 }]]);
  await exportPdf(doc);
  const pictures = tool("pdfimages", "-list", "out.pdf").split("\n").slice(2, -1).map((line) => line.trim().split(/\s+/));
  expect(pictures.map(([, , kind, width, height, , , , how]) => [kind, width, height, how])).toEqual([
    ["image", "2000", "2800", "jpeg"], ["image", "2000", "2800", "jpeg"], ["image", "800", "1120", "jpeg"], ["image", "560", "400", "jpeg"],
  ]);
  expect(readFileSync(join(studio.folder, "out.pdf")).includes(SECRET)).toBe(false);
  await exportDesignImages({ ...studio, doc, outDir: studio.folder, baseName: "card", format: "png" });
  const pdf = printed(1, 100);
  expect(difference(read("card.png"), (x, y) => colourAt(pdf, x, y))).toBeLessThan(12);
});

test("soft shadows in drawings are as pale as on the page, however a drawing says so", async () => {
  const drawn = (content: string, at: number) => {
    const gradient = (id: string, end: number) => `<radialGradient id="${id}"><stop stop-color="#002"/><stop offset="1" stop-color="#002" stop-opacity="${end}"/></radialGradient>`;
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20"><style>:root > .pale { opacity: 0.3 }</style>${gradient("shadow", 0)}${gradient("solid", 1)}${content}</svg>`;
    return picture({ src: studio.store(`shadow-${at}.svg`, Buffer.from(svg)), width: 20, height: 20, scaleX: 6, scaleY: 6, left: 20 + 160 * (at % 3), top: 20 + 160 * Math.floor(at / 3) });
  };
  const box = (look: string, fill = "url(#shadow)") => `<path d="M1 1H19V19H1Z" fill="${fill}" ${look}/>`;
  const doc = design([[
    box('fill-opacity="0.3"'),
    box('opacity="0.3"'),
    box('class="pale"'),
    `<g opacity="0.6"><g opacity="0.5">${box("")}</g></g>`,
    box('opacity="0.3"', "url(#solid)"),
    `${box('stroke="red" stroke-opacity="0.3"', "none")}${box("", "url(#solid)")}`,
  ].map(drawn)]);
  await exportPdf(doc);
  await exportDesignImages({ ...studio, doc, outDir: studio.folder, baseName: "card", format: "png" });
  const pdf = printed(1, 100);
  expect(difference(read("card.png"), (x, y) => colourAt(pdf, x, y))).toBeLessThan(1);
});

test("a shape's gradient isn't as pale as the outline before it", async () => {
  const part = { type: "rect", left: -50, top: -50, width: 90, height: 90, strokeWidth: 0, fill: gradient };
  const outline = { ...part, left: -60, top: -60, fill: null, stroke: "rgba(255,0,0,0.3)", strokeWidth: 20 };
  const doc = design([[{ type: "group", left: 20, top: 20, width: 120, height: 120, objects: [outline, part] } as ElementRecord]]);
  await exportPdf(doc);
  await exportDesignImages({ ...studio, doc, outDir: studio.folder, baseName: "card", format: "png" });
  const pdf = printed(1, 100);
  expect(difference(read("card.png"), (x, y) => colourAt(pdf, x, y))).toBeLessThan(1);
});

test.each<[string, "vector" | "raster", ElementRecord[]]>([
  ["", "vector", []],
  [" of a page that goes in as a picture", "raster", [{ ...band, globalCompositeOperation: "destination-out" }]],
])("the colour%s reaches the end of the bleed, and trim marks stand around it", async (_, route, elements) => {
  const { pages } = await exportPdf(design([[text]], { pages: [{ page_num: 1, background: "#cc2200", elements }] }), { bleed: true, cropMarks: true });
  expect(pages).toMatchObject([{ route }]);
  expect(tool("pdfinfo", "-box", "out.pdf")).toMatch(/Page size: +414 x 558 pts[^]*BleedBox: +18.00 +18.00 +396.00 +540.00\nTrimBox: +27.00 +27.00 +387.00 +531.00/);
  const sheet = printed(1, 288);
  const at = (x: number, y: number) => colourAt(sheet, Math.round(x * 288), Math.round(y * 288));
  const [red, white] = [[204, 34, 0], [255, 255, 255]];
  expect([at(0.26, 0.26), at(5.49, 7.49), at(0.24, 3), at(3, 7.51)]).toEqual([red, red, white, white]);
  const darkest = (x: number, y: number) => Math.min(...[-1, 0, 1].flatMap((px) => [at(x + px / 288, y)[0]!, at(x, y + px / 288)[0]!]));
  expect([darkest(0.375, 0.1), darkest(5.65, 7.375), darkest(0.36, 0.1)].map((red) => red < 200)).toEqual([true, true, false]);
});

test("elements blend with their page, not with the sheet around it", async () => {
  const elements = [{ ...band, fill: "#0000ff", globalCompositeOperation: "screen" }];
  await exportPdf(design([[]], { pages: [{ page_num: 1, background: "", elements }] }), { cropMarks: true });
  expect(colourAt(printed(1, 100), 275, 585)).toEqual([0, 0, 255]);
});

test("two turned copies on a sheet are both right, masks and gradients included", async () => {
  const doc = design([[text, band, picture({ clipPath: round })], [text]]);
  await exportPdf(doc);
  const alone = printed(1, 100);
  expect(await exportPdf(doc, { paper: "letter", multiple: true })).toMatchObject({ copies: 2, rotated: true, sheet: { width: 8.5, height: 11 } });
  const sheet = printed(1, 100);
  // A quarter turn clockwise: the page's top is at the right.
  for (const top of [33, 567]) expect(difference(alone, (x, y) => colourAt(sheet, 75 + 699 - y, top + x))).toBeLessThan(12);
});

test("sheets in millimetres have no white edge and no page too many, also in a file that comes in several slices", async () => {
  const noise = new PNG({ width: 2400, height: 2400 });
  randomFillSync(noise.data);
  const large = { type: "image", src: studio.store("noise.png", PNG.sync.write(noise, { deflateLevel: 0 })), left: 100, top: 100, width: 2400, height: 2400, scaleX: 0.1, scaleY: 0.1, strokeWidth: 0 };
  const { bytes } = await exportPdf(design([[], []], { print: { width: 105, height: 148, unit: "mm" }, pages: [1, 2].map((page_num) => ({ page_num, background: "#cc2200", elements: [large] })) }));
  expect(bytes).toBeGreaterThan(2 ** 24);
  expect(tool("pdfinfo", "out.pdf")).toMatch(/Pages: +2\n[\s\S]*Page size: +297.6\d* x 419.5\d* pts/);
  const sheet = printed(2, 300);
  expect(colourAt(sheet, sheet.width - 2, sheet.height - 2)).toEqual([204, 34, 0]);
});

test("a card of 5 × 7 in that was measured in millimetres is one page", async () => {
  await exportPdf(design([[text]], { print: { width: 127, height: 177.8, unit: "mm" } }));
  expect(tool("pdfinfo", "out.pdf")).toMatch(/Pages: +1\n[\s\S]*Page size: +360 x 504 pts/);
});

/** A bench that can't write a page as SVG, and draws pictures up to a scale. */
function poorBench(largest: number): string {
  const file = join(studio.folder, `poor-${largest}.html`);
  const red = "c.width = c.height = 9, x = c.getContext('2d'), x.fillStyle = 'red', x.fillRect(0, 0, 9, 9), c.toDataURL()";
  writeFileSync(file, `<canvas id="c"></canvas><script>
    renderDesign = async () => ({ ok: true });
    toSVG = () => { throw new Error("no such luck"); };
    rasterize = (scale) => scale > ${largest} ? "data:," : (${red});
  </script>`);
  return file;
}

test("a page that can't be written as SVG goes in as a picture that the engine can draw", async () => {
  const poster = design([[]], { width: 20_000, height: 10_000, print: { width: 100, height: 50, unit: "in" } });
  expect(await exportPdf(poster, {}, poorBench(0.83))).toMatchObject({ pages: [{ page: 1, route: "raster", reason: "no such luck" }] });
  expect(colourAt(printed(1, 10), 500, 250)).toEqual([255, 0, 0]);
});

test("a font that no reader comes to the end of doesn't end the export", async () => {
  const bench = join(studio.folder, "busy.html");
  writeFileSync(bench, `<script>
    renderDesign = async () => ({});
    prepareOutlines = () => { throw new Error("timeout"); };
    toSVG = () => '<svg viewBox="0 0 1 1"><path d="M0 0H1V1H0Z"/></svg>';
  </script>`);
  expect(await exportPdf(design([[{ ...text, fill: gradient }]]), {}, bench)).toMatchObject({ pages: [{ page: 1, route: "vector" }] });
});

test("an export that fails leaves the older file, and nothing else", async () => {
  writeFileSync(join(studio.folder, "out.pdf"), "older");
  const before = readdirSync(studio.folder);
  const bench = poorBench(0.1);
  await expect(exportPdf(design([[]]), {}, bench)).rejects.toThrow("Page 1 is too large to be drawn.");
  expect(readFileSync(join(studio.folder, "out.pdf"), "utf8")).toBe("older");
  expect(readdirSync(studio.folder).filter((name) => !before.includes(name))).toEqual(["poor-0.1.html"]);
  expect(studio.shell.windows()).toEqual([]);
});
