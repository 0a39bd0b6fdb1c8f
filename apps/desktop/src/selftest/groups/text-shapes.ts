/** Texts that are bent, set along a line or distorted: their letters stay letters, and they stay the same element. */
import { readFileSync } from "node:fs";
import type { model } from "@wenucraft/canvas-engine";
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "curved text exports where it is drawn",
  "curve converts and keeps identity",
  "text goes onto a path, keeping identity",
  "path size and shape apply",
  "SVG follows the path",
  "text on a path exports as vector text",
  "undo keeps text on its path",
  "text comes off the path",
  "Custom starts as a straight line, so turning it on moves nothing",
  "Custom comes off again, leaving a plain text behind it",
  "Distort leans the text away, a letter at a time",
  "the slant reaches every letter",
  "Distort stays vector, so it prints sharp",
  "Distort comes off again, leaving a plain text behind it",
] as const;
type Run = FrameOf<typeof checks>;

export const textShapes: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
  },
  async run(frame: Run) {
    await arch(frame);
    await path(frame);
    await customLine(frame);
    await distort(frame);
  },
};

/** Gives the added text a form of its panel, and tells what it is then. */
async function shape({ scene, state }: Run, form: string) {
  return scene(async ({ selectById, byId, need, wait, canvas, tidy }, id, form) => {
    await selectById(id);
    need(`wenu-transformation [data-type=${form}]`).click();
    await wait(600);
    const text = canvas().getActiveObject() as model.Textbox & { path?: { path: [string][] } };
    const { x, y } = text.getCenterPoint();
    return {
      type: text.type, same: byId(id) === text, shape: text.zunTextPathType, commands: text.path?.path.map(([command]) => command).join("") ?? "", styles: text.zunStyles ?? {},
      letters: tidy(text.text).replaceAll(" ", "").length, svg: text.toSVG(), centre: [x, y].map(Math.round),
    };
  }, state.addedTextId, form);
}

/** The letters that an SVG sets one by one, and at how many angles. */
function lettersIn(svg: string): { letters: number; angles: number } {
  const angles = [...svg.matchAll(/rotate(?:="|\()(-?[\d.]+)/g)].map(([, angle]) => Math.round(Number(angle)));
  return { letters: (svg.match(/>\S<\/tspan>/g) ?? []).length, angles: new Set(angles).size };
}

async function arch(frame: Run): Promise<void> {
  const { check } = frame;
  const curved = await shape(frame, "arch");
  const place = /^<g transform="matrix\(([^)]*)\)/.exec(curved.svg)?.[1]?.split(/[\s,]+/).slice(4).map((side) => Math.round(Number(side))) ?? [];
  const { letters } = lettersIn(curved.svg);
  const inPlace = place.length === 2 && place.every((side, i) => Math.abs(side - curved.centre[i]!) <= 1);
  check("curved text exports where it is drawn", inPlace && letters === curved.letters, `${letters} letters at ${place.join()}, the centre is ${curved.centre.join()}`);
  const straight = await shape(frame, "none");
  check("curve converts and keeps identity", curved.type === "curvedText" && curved.same && straight.type === "textbox" && straight.same, `${curved.type} -> ${straight.type}, same id`);
}

async function path(frame: Run): Promise<void> {
  const { scene, check, state } = frame;
  const exported = async () => {
    const pdf = (await scene(async ({ save, wenu }, id) => (await save(), wenu.exportPdf(id, { pages: "1" })), state.designId))!;
    return { ...pdf, images: (readFileSync(pdf.files[0]!, "latin1").match(/\/Subtype\s*\/Image/g) ?? []).length };
  };
  const before = await exported();
  const circle = await shape(frame, "circle");
  check("text goes onto a path, keeping identity", circle.type === "textPath" && circle.same && circle.commands.length > 1, `${circle.type}, ${circle.commands.length} path segment(s)`);
  const radius = await scene(async ({ set, canvas }) => {
    await set(".transform-radius", "35");
    return canvas().getActiveObject()?.zunStyles?.["pathRadius"];
  });
  const wave = await shape(frame, "wave");
  check("path size and shape apply", radius === 35 && wave.shape === "wave" && wave.commands === "MCC", `circle at ${radius}%, then ${wave.shape} (${wave.commands})`);
  const { letters, angles } = lettersIn(wave.svg);
  check("SVG follows the path", letters === wave.letters && angles > 2, `${letters} glyphs for ${wave.letters} letters, ${angles} different angles`);
  const after = await exported();
  const [page] = after.pages;
  check("text on a path exports as vector text", page!.route === "vector" && after.fonts > 0 && after.images === before.images, `page 1: ${page!.route}, ${after.fonts} font(s), images ${before.images} → ${after.images}`);
  const undone = await scene(async ({ undo, byId }, id) => {
    await undo();
    return [byId(id)!.type, byId(id)!.zunTextPathType];
  }, state.addedTextId);
  check("undo keeps text on its path", undone.join() === "textPath,circle", `${undone[0]}, back to ${undone[1]}`);
  const off = await shape(frame, "none");
  check("text comes off the path", off.type === "textbox" && off.same, off.type);
}

async function customLine(frame: Run): Promise<void> {
  const { check } = frame;
  const plain = await shape(frame, "none").catch(() => null);
  const custom = await shape(frame, "custom");
  const moved = plain ? Math.hypot(custom.centre[0]! - plain.centre[0]!, custom.centre[1]! - plain.centre[1]!) : 0;
  const straight = custom.type === "textPath" && custom.shape === "custom" && lettersIn(custom.svg).angles === 0 && !custom.styles["pathAnchors"];
  check("Custom starts as a straight line, so turning it on moves nothing", straight && moved <= 2, `${custom.type}, ${custom.shape}, moved by ${moved.toFixed(1)}`);
  const off = await shape(frame, "none");
  check("Custom comes off again, leaving a plain text behind it", off.type === "textbox" && off.same, off.type);
}

async function distort(frame: Run): Promise<void> {
  const { scene, check } = frame;
  await shape(frame, "distort");
  const seen = await scene(async ({ set, canvas }) => {
    await set(".transform-lean", "70");
    await set(".transform-slant", "20");
    const text = canvas().getActiveObject() as unknown as { effect: string; distortLean: number; distortSlant: number; letters: model.FabricObject[]; toSVG(): string };
    return { effect: text.effect, lean: text.distortLean, slant: text.distortSlant, heights: text.letters.map(({ scaleY }) => Math.round(scaleY * 100)), skews: text.letters.map(({ skewX }) => Math.round(skewX)), svg: text.toSVG() };
  });
  const { heights } = seen;
  const shrinks = heights.length > 2 && heights[0]! > heights.at(-1)! && new Set(heights).size > 2;
  check("Distort leans the text away, a letter at a time", seen.effect === "distort" && seen.lean === 70 && shrinks, `letters ${heights.join(", ")}% high`);
  check("the slant reaches every letter", seen.slant === 20 && seen.skews.every((skew) => skew === 20), `${seen.skews.length} letters`);
  check("Distort stays vector, so it prints sharp", seen.svg.includes("<text") && !seen.svg.includes("<image"), "glyphs, no bitmap");
  const off = await shape(frame, "none");
  check("Distort comes off again, leaving a plain text behind it", off.type === "textbox" && off.same, off.type);
}
