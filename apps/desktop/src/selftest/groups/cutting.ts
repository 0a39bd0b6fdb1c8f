/** SVG files that stand alone, and files for a cutting machine. */
import { readFileSync } from "node:fs";
import { basename } from "node:path";
import type { CricutExportOptions } from "@wenucraft/bridge";
import { type ElementRecord, printCutFit, type PrintSize } from "@wenucraft/design-format";
import { resolveDesign } from "../../page-form/resolve-design";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";
import { pngSize } from "../measure/files";
import { drawSvg } from "../measure/outputs";

const checks = [
  "SVG export writes a standalone file",
  "the SVG draws when opened on its own",
  "SVG: text in orvane fonts is written as shapes, the fonts are not embedded",
  "SVG: the shapes sit where the text is drawn",
  "the Cricut check names every kind of file Design Space refuses",
  "a design of plain filled shapes passes the Cricut check",
  "a cut file either outlines its text or says which text it could not",
  "Print then Cut knows what fits on a sheet",
  "Print then Cut writes a 300 DPI PNG at the card's real size",
  "a text mask keeps its place in SVG and PDF",
  "images keep their size in SVG and PDF",
] as const;
type Run = FrameOf<typeof checks>;

export const cutting: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    await drawings(frame);
    await cutFiles(frame);
    await places(frame);
  },
};

async function drawings({ scene, check, app, state }: Run): Promise<void> {
  const { files, outlinedFonts } = (await scene(({ wenu }, id) => wenu.exportSvg(id, { pages: "1" }), state.designId))!;
  const svg = readFileSync(files[0]!, "utf8");
  const standsAlone = /^\s*<(\?xml|svg)/.test(svg) && !svg.includes("wenu://") && /data:image\/[^;]+;base64,/.test(svg);
  check("SVG export writes a standalone file", files.length === 1 && standsAlone, `${basename(files[0]!)}, ${Math.round(svg.length / 1024)}KB`);

  const shop = app.vault.protectedFonts(app.vault.get(state.designId)!.document).map(({ family }) => family);
  const left = shop.filter((family) => svg.includes(family));
  check("SVG: text in orvane fonts is written as shapes, the fonts are not embedded",
    shop.length > 0 && outlinedFonts.length === shop.length && left.length === 0 && (svg.match(/<path/g) ?? []).length > 5,
    `${shop.length} shop font(s), ${outlinedFonts.length} outlined, ${left.length} left in the file`);

  const asShapes = await drawSvg(app, files[0]!);
  const inked = asShapes.bytes.filter((value, i) => i % 4 !== 3 && value < 235).length;
  check("the SVG draws when opened on its own", inked > 10_000, `${inked} inked sample(s)`);
  const withFonts = files[0]!.replace(/\.svg$/, " with fonts.svg");
  const { shell, places } = app;
  await app.exporters.exportDesignSvg({
    shell, doc: resolveDesign(app.vault, state.designId)!, rendererHtml: places.RENDERER_HTML, vaultRoot: app.vault.root, outFile: withFonts, options: { pages: "1" }, outlineFonts: [],
  });
  const asText = await drawSvg(app, withFonts);
  let differing = 0;
  for (let i = 0; i < asText.bytes.length; i += 4) {
    if ([0, 1, 2].reduce((sum, channel) => sum + Math.abs(asText.bytes[i + channel]! - asShapes.bytes[i + channel]!), 0) > 96) differing += 1;
  }
  const share = (differing / (asText.bytes.length / 4)) * 100;
  check("SVG: the shapes sit where the text is drawn", readFileSync(withFonts, "utf8").includes("@font-face") && inked > 10_000 && share < 1,
    `${share.toFixed(2)}% of pixels differ from the same page with embedded fonts`);
}

/** In a font that the library has no file for. */
const word = { type: "textbox", id: "word", text: "CUT ME", left: 40, top: 160, width: 300, fontSize: 48, fill: "#1155cc", fontFamily: "Arial" };
const box = { type: "rect", id: "box", left: 40, top: 40, width: 120, height: 80, strokeWidth: 0, fill: "#cc2222" };

async function cutFiles(frame: Run): Promise<void> {
  const { scene, check, app, state } = frame;
  const { document: example } = app.vault.get(state.designId)!;
  async function cut(elements: ElementRecord[], options: CricutExportOptions, print?: PrintSize) {
    const { id, document } = app.vault.createDesign({ name: "Selftest cut file", width: 400, height: 400, ...(print && { print }) });
    try {
      app.vault.updateDocument(id, { ...document, fonts: example.fonts, pages: [{ ...document.pages[0]!, elements }] });
      return (await scene(({ wenu }, id, options) => wenu.exportCricut(id, options), id, options))!;
    } finally {
      app.vault.remove(id);
    }
  }
  const kinds = ({ problems }: Awaited<ReturnType<typeof cut>>) => problems.map(({ kind }) => kind).sort().join();
  const gradient = { type: "linear", gradientUnits: "pixels", coords: { x1: 0, y1: 0, x2: 90, y2: 0 }, colorStops: [{ offset: 0, color: "#ffcc00" }, { offset: 1, color: "#cc0066" }] };
  const picture = example.pages[0]!.elements.find(({ type, clipPath }) => type === "image" && !clipPath)!;
  const refused = await cut([
    { ...picture, clipPath: box }, { ...box, fill: gradient }, { ...box, id: "ring", fill: "", stroke: "#000000", strokeWidth: 4 },
    word,
  ], { mode: "cut" });
  check("the Cricut check names every kind of file Design Space refuses", !refused.ok && ["clip", "gradient", "image", "stroke", "text"].every((kind) => kinds(refused).includes(kind)), kinds(refused));
  const leaf = { type: "path", id: "leaf", path: [["M", 0, 0], ["Q", 100, 0, 100, 100], ["Q", 0, 100, 0, 0], ["Z"]], left: 200, top: 200, strokeWidth: 0, fill: "#3a7d44" };
  const plain = await cut([box, leaf, { ...leaf, id: "other", top: 40 }], { mode: "cut" });
  check("a design of plain filled shapes passes the Cricut check", plain.ok && plain.problems.length === 0 && plain.paths === 2, `${plain.paths} path(s), problems: ${kinds(plain) || "none"}`);

  const texts = await cut([{ ...word, id: "known", text: "OURS", fontFamily: Object.keys(example.fonts!)[0]! }, word], { mode: "cut" });
  const live = [...readFileSync(texts.files[0]!, "utf8").matchAll(/<tspan[^>]*>([^<]*)/g)].map(([, words]) => words!.trim());
  check("a cut file either outlines its text or says which text it could not", live.join() === "CUT ME" && kinds(texts) === "text" && texts.paths! > 0,
    `${texts.paths} path(s); still text: ${live.join()}; ${texts.problems[0]?.message.slice(0, 80)}`);

  const card = (await scene(({ wenu }, id) => wenu.exportCricut(id, { mode: "print", pages: "1" }), state.designId))!;
  const huge = await cut([box], { mode: "print" }, { width: 20, height: 20, unit: "in" });
  const poster = printCutFit({ width: 11, height: 14 });
  check("Print then Cut knows what fits on a sheet", poster?.fits && poster.paper === "larger paper" && card.fit?.fits && card.problems.length === 0 && huge.fit?.fits === false && kinds(huge) === "size", JSON.stringify({ card: card.fit, poster, huge: huge.fit }));
  const size = pngSize(readFileSync(card.files[0]!));
  check("Print then Cut writes a 300 DPI PNG at the card's real size", size.join() === "1500,2100", `${size.join(" × ")} px`);
}

async function places({ scene, check }: Run): Promise<void> {
  const seen = await scene(({ objects, pictures }) => {
    const masked = objects().find(({ clipPath }) => clipPath?.type === "textbox")!;
    const matrix = /<clipPath[^>]*>\s*<text[^>]*transform="matrix\(([^)]*)\)/.exec(masked.toSVG())?.[1]?.split(/[\s,]+/).map(Number) ?? [];
    const { x, y } = masked.clipPath!.getCenterPoint();
    const sizes = pictures().map((picture) => {
      const [, width, height] = /<(?:svg|image)[^>]*? width="([\d.]+)" height="([\d.]+)"/.exec(picture.toSVG()) ?? [];
      return { name: picture.zunName, written: [Number(width), Number(height)], box: [picture.width, picture.height], file: (picture.getElement() as HTMLImageElement).naturalWidth };
    });
    return { at: matrix.slice(4).map(Math.round), centre: [x, y].map(Math.round), sizes };
  });
  check("a text mask keeps its place in SVG and PDF", seen.at.length === 2 && seen.at.every((side, i) => Math.abs(side - seen.centre[i]!) <= 1), `clipped at ${seen.at.join()} (the text's centre is ${seen.centre.join()})`);
  const wrong = seen.sizes.filter(({ written, box }) => written.some((side, i) => Math.abs(side - box[i]!) > 0.5));
  const others = seen.sizes.filter(({ file, box }) => file !== box[0]).length;
  check("images keep their size in SVG and PDF", seen.sizes.length > 0 && wrong.length === 0 && others > 0,
    wrong.length > 0 ? `wrong: ${JSON.stringify(wrong)}` : `${seen.sizes.length} image(s), ${others} backed by a file of another size, all boxed as on the canvas`);
}
