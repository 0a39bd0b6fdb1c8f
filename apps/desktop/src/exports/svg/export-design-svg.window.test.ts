import { execFileSync } from "node:child_process";
import { existsSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";
import type { ElementRecord } from "@wenucraft/design-format";
import { PNG } from "pngjs";
import { afterAll, beforeAll, expect, test } from "vitest";
import { documentOf } from "../../../tests/designs";
import { type ExportStudio, openStudio, pageForm } from "../../../tests/exporting";
import { asFromPhone } from "../../../tests/photos";
import type { SvgJob } from "../exporters";
import { exportDesignImages } from "../images";
import { exportDesignSvg } from "./export-design-svg";

const HEEBO = "zunFont0123456789abcdef01234567";
const PRINT = { width: 5, height: 7, unit: "in" } as const;

let studio: ExportStudio;
let font: string;
let photo: string;

beforeAll(async () => {
  studio = await openStudio();
  font = studio.store("font.ttf", readFileSync(createRequire(import.meta.url).resolve("@expo-google-fonts/heebo/400Regular/Heebo_400Regular.ttf")));
  const halves = new PNG({ width: 60, height: 60 });
  halves.data.forEach((_, i) => (halves.data[i] = i % 4 === 3 ? 255 : (i % 4 === 0) === (i / 4) % 60 < 30 ? 220 : 40));
  photo = studio.store("photo.png", PNG.sync.write(halves));
});
afterAll(() => studio.close());

const text = { type: "textbox", text: "חג שמח (2025)", fontFamily: HEEBO, left: 60, top: 60, width: 380, fontSize: 50, fill: "#224466", strokeWidth: 0 };
const picture = (more: object = {}) => ({ type: "image", src: photo, left: 100, top: 250, width: 60, height: 60, scaleX: 3, scaleY: 3, strokeWidth: 0, ...more });
const gradient = { type: "linear", gradientUnits: "pixels", coords: { x1: 0, y1: 0, x2: 400, y2: 0 }, colorStops: [{ offset: 0, color: "#ffcc00" }, { offset: 1, color: "#cc0066" }] };
const band = { type: "rect", left: 50, top: 480, width: 400, height: 160, strokeWidth: 0, fill: gradient };

const design = (pages: ElementRecord[][], more = {}) => pageForm(documentOf("Card", pages, { width: 500, height: 700, ...more }), { fontUrls: { [HEEBO]: font } });

const exportSvg = (doc: ReturnType<typeof design>, { outFile = "card.svg", ...job }: Partial<SvgJob> = {}) =>
  exportDesignSvg({ ...studio, doc, outFile: join(studio.folder, outFile), options: {}, outlineFonts: [], ...job });

const read = (name: string) => readFileSync(join(studio.folder, name), "utf8");

/** What a browser makes of a file that stands alone. */
async function inBrowser(svg: string): Promise<{ png: PNG; scripts: number; isXml: boolean }> {
  const window = await studio.shell.createWindow({ visible: false, width: 100, height: 100 });
  try {
    await window.loadHtml("");
    const { url, ...found } = await window.evaluate<{ url: string; scripts: number; isXml: boolean }>(`(async (svg) => {
      const page = new DOMParser().parseFromString(svg, "image/svg+xml");
      const picture = new Image();
      picture.src = URL.createObjectURL(new Blob([svg], { type: "image/svg+xml" }));
      await picture.decode().catch(() => {});
      const canvas = Object.assign(document.createElement("canvas"), { width: 500, height: 700 });
      canvas.getContext("2d").drawImage(picture, 0, 0, 500, 700);
      return { url: canvas.toDataURL(), scripts: page.querySelectorAll("script").length, isXml: !page.querySelector("parsererror") };
    })(${JSON.stringify(svg)})`);
    return { png: PNG.sync.read(Buffer.from(url.split(",")[1]!, "base64")), ...found };
  } finally {
    await window.destroy();
  }
}

/** Pixels in a thousand that differ clearly. */
function difference(a: PNG, b: PNG): number {
  expect([b.width, b.height]).toEqual([a.width, a.height]);
  let pixels = 0;
  for (let at = 0; at < a.data.length; at += 4) if ([0, 1, 2].some((channel) => Math.abs(a.data[at + channel]! - b.data[at + channel]!) > 60)) pixels++;
  return (1000 * pixels) / (a.width * a.height);
}

test("a file that stands alone looks as the page's PNG does, with fonts embedded or written as shapes", async () => {
  const doc = design([[text, band, picture({ angle: 20, left: 200, opacity: 0.5 }), picture({ clipPath: { type: "circle", radius: 30, left: -30, top: -30, strokeWidth: 0 } })]]);
  await exportDesignImages({ ...studio, doc, outDir: studio.folder, baseName: "card", format: "png" });
  const page = PNG.sync.read(readFileSync(join(studio.folder, "card.png")));

  expect(await exportSvg(doc)).toMatchObject({ outlinedFonts: [], pages: [{ page: 1, unresolved: 0 }] });
  expect(read("card.svg")).toMatch(/@font-face\{font-family:'zunFont\w+';src:url\('data:font\/ttf;base64,/);
  // Programs that don't read it find the font where it is installed.
  expect(read("card.svg")).toContain(`font-family="${HEEBO}, &quot;Heebo&quot;"`);
  expect(difference(page, (await inBrowser(read("card.svg"))).png)).toBeLessThan(8);

  const result = await exportSvg(doc, { outlineFonts: ["nowhere", HEEBO] });
  const svg = read("card.svg");
  expect(result).toMatchObject({ files: [join(studio.folder, "card.svg")], outlinedFonts: [HEEBO], pages: [{ bytes: Buffer.byteLength(svg) }] });
  expect(svg).not.toMatch(/<text|@font-face|wenu:\/\//);
  expect(svg).toMatch(/<image [^>]*xlink:href="data:image\/png;base64,/);
  expect(difference(page, (await inBrowser(svg)).png)).toBeLessThan(8);
  execFileSync("rsvg-convert", ["card.svg", "-o", "other.png"], { cwd: studio.folder });
  expect(difference(page, PNG.sync.read(readFileSync(join(studio.folder, "other.png"))))).toBeLessThan(8);
});

test("a file holds the fonts of its own page, also where only single letters have them", async () => {
  await exportSvg(design([[{ ...text, fontFamily: "serif", styles: { 0: { 2: { fontFamily: HEEBO } } } }], [band], [text]]), { outFile: "fonts.svg" });
  expect([1, 2, 3].map((page) => read(`fonts-p${page}.svg`).includes("@font-face"))).toEqual([true, false, true]);
});

test("letters in a variable font are as bold as on the page, where its own bold isn't used", async () => {
  const inter = studio.store("inter.woff2", readFileSync(createRequire(import.meta.url).resolve("@fontsource-variable/inter/files/inter-latin-wght-normal.woff2")));
  const bold = { ...text, text: "Summer holidays", fontSize: 100, fontWeight: "bold" };
  const doc = { ...design([[bold]]), fontUrls: { [HEEBO]: inter } };
  await exportDesignImages({ ...studio, doc, outDir: studio.folder, baseName: "bold", format: "png" });
  await exportSvg(doc, { outFile: "bold.svg" });
  expect(difference(PNG.sync.read(readFileSync(join(studio.folder, "bold.png"))), (await inBrowser(read("bold.svg"))).png)).toBeLessThan(8);
});

test("photos look the same in other programs: turned by a note in their file, cropped, cut off while it was copied, in colours of their own, or saved as WebP", async () => {
  await exportDesignImages({ ...studio, doc: design([[band, picture()]]), outDir: studio.folder, baseName: "photo", format: "jpeg" });
  const jpeg = readFileSync(join(studio.folder, "photo.jpg"));
  const turned = [2, 3, 4, 5, 6, 7, 8].map((turn, at) => {
    const [width, height] = turn < 5 ? [500, 700] : [700, 500];
    const src = studio.store(`turned-${turn}.jpg`, asFromPhone(jpeg, turn));
    return { type: "image", src, left: 150 * (at % 3), top: 150 * Math.floor(at / 3), width, height, scaleX: 0.2, scaleY: 0.2, strokeWidth: 0 };
  });
  // Its file says that red is green there.
  const swapped = jpeg.toString("latin1").replace(/[rg](?=XYZ)/g, (colour) => (colour === "r" ? "g" : "r"));
  // Its name is wrong, as it often is.
  const webp = (content: string, top: number) => picture({ src: studio.store(`${top}.jpg`, Buffer.from(content, "base64")), left: 350, top, width: 32, height: 32 });
  const doc = design([[
    ...turned,
    { ...turned[4]!, left: 20, top: 480, cropX: 100, width: 200 },
    { ...turned[0]!, left: 180, top: 450, src: studio.store("cut-off.jpg", jpeg.subarray(0, jpeg.length / 2)) },
    { ...turned[0]!, left: 170, top: 300, scaleX: 0.6, src: studio.store("swapped.jpg", Buffer.from(swapped, "latin1")) },
    webp("UklGRlwAAABXRUJQVlA4IFAAAABwBACdASogACAAPl0kjkWjoiEb9AA4BcSyAGKDpXwD8QP1V4wLlAAenir4AAD+8ZWP/yj8KiO8n/+cMYRkGvl/2sLMlFRlJ9CdJMtuCr4AAA==", 450),
    webp("UklGRiYAAABXRUJQVlA4TBkAAAAvH8AHAA8Q87//8x8OxILJ/KUj6I/ofxRvAA==", 560),
  ]]);
  await exportDesignImages({ ...studio, doc, outDir: studio.folder, baseName: "upright", format: "png" });
  await exportSvg(doc);
  expect(read("card.svg").match(/data:image\/\w+/g)!.slice(-2)).toEqual(["data:image/jpeg", "data:image/png"]);
  execFileSync("rsvg-convert", ["card.svg", "-o", "other.png"], { cwd: studio.folder });
  const drawn = (name: string) => PNG.sync.read(readFileSync(join(studio.folder, name)));
  expect(difference(drawn("upright.png"), drawn("other.png"))).toBeLessThan(8);
});

test("an icon has as many pixels as are printed, for programs that turn it into some", async () => {
  const icon = '<svg xmlns="http://www.w3.org/2000/svg" width="24" height="12" style="width:24px"><path d="M0 12 24 0V12Z"/></svg>';
  await exportSvg(design([[picture({ src: studio.store("icon.svg", Buffer.from(icon)), width: 24, height: 12, scaleX: 10, scaleY: 10 })]]));
  const [, written] = /data:image\/svg\+xml;base64,([^"]*)/.exec(read("card.svg"))!;
  expect(Buffer.from(written!, "base64").toString()).toMatch(/^<svg [^>]*width="1024" height="512"[^>]* viewBox="0 0 24 12"/);
});

test("nothing of a package gets out of its place: neither markup nor other files of the library", async () => {
  studio.store("own.png", readFileSync(join(studio.folder, "assets/photo.png")));
  writeFileSync(join(studio.folder, "stray.ttf"), readFileSync(join(studio.folder, "assets/font.ttf")));
  writeFileSync(join(studio.folder, "cover.png"), PNG.sync.write(new PNG({ width: 7, height: 7 })));
  const family = `a'}</style><script>alert(1)</script>\u000b`;
  const words = `href="wenu://vault/assets/photo.png"\u000b`;
  const doc = pageForm(documentOf("Card", [[
    { ...text, text: words, fontFamily: family },
    { ...text, text: words },
    picture({ src: "wenu://vault/assets/own.png" }),
    picture({ src: "wenu://vault/cover.png" }),
    picture({ src: "wenu://vault/assets/..%2Fcover.png" }),
  ]]), { fontUrls: { [family]: font, [HEEBO]: font, stray: "wenu://vault/stray.ttf" } });
  expect(await exportSvg(doc, { outlineFonts: [HEEBO] })).toMatchObject({ pages: [{ unresolved: 2 }] });
  const svg = read("card.svg");
  expect(await inBrowser(svg)).toMatchObject({ scripts: 0, isXml: true });
  expect(svg).not.toMatch(/<[^>]*href="wenu:/);
  expect(svg.match(/data:image/g)).toHaveLength(1);
  expect(svg.match(/data:font/g)).toHaveLength(1);
});

test("pages are named when there are several; a lost picture is counted, and inches are for print", async () => {
  const lost = picture({ src: "assets/images/lost.png" });
  const doc = design([[lost, picture()], [text], [picture()]], { print: PRINT });
  const names = async (pages: string, outFile: string) => (await exportSvg(doc, { options: { pages }, outFile })).files.map((file) => file.slice(studio.folder.length + 1));
  expect(await names("3,1", "Several.SVG")).toEqual(["Several-p1.svg", "Several-p3.svg"]);
  expect(await names("2", "One.SVG")).toEqual(["One.svg"]);
  expect(read("One.svg")).toMatch(/<svg [^>]*width="5in" height="7in" viewBox="0 0 500 700"/);
  expect(await exportSvg(doc, { options: { pages: "1" } })).toMatchObject({ pages: [{ page: 1, unresolved: 1 }] });
  await exportSvg(design([[text]]));
  expect(read("card.svg")).toMatch(/<svg [^>]*width="500" height="700"/);
});

test("a page that can't be written ends the export; those before it stay", async () => {
  const bench = join(studio.folder, "poor.html");
  writeFileSync(bench, `<script>
    renderDesign = async (doc, page) => ((globalThis.page = page), {});
    toSVG = () => { if (page > 0) throw new Error("no such luck"); return "<svg><defs></defs></svg>"; };
  </script>`);
  await expect(exportSvg(design([[], []]), { rendererHtml: bench, outFile: "poor.svg" })).rejects.toThrow("page 2 could not be written as SVG: no such luck");
  expect(readdirSync(studio.folder).filter((name) => name.startsWith("poor"))).toEqual(["poor-p1.svg", "poor.html"]);
  expect([existsSync(join(studio.folder, "poor-p2.svg")), studio.shell.windows()]).toEqual([false, []]);
});
