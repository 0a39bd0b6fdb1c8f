/** Texts that are bent, set along a line or distorted: their letters stay letters, and they stay the same element. */
import { readFileSync } from "node:fs";
import type { model } from "@wenucraft/canvas-engine";
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";
import { mouse, placeOf } from "../../page-driver/mouse";

const checks = [
  "curved text exports where it is drawn",
  "a curve can be dragged on the board, and the text follows",
  "one drag is one undo step",
  "curve converts and keeps identity",
  "text goes onto a path, keeping identity",
  "path size and shape apply",
  "SVG follows the path",
  "text on a path exports as vector text",
  "undo keeps text on its path",
  "text comes off the path",
  "Custom starts as a straight line, so turning it on moves nothing",
  "dragging the middle anchor bends the line, leaving the ends alone",
  "the letters follow the dragged line, not just the guide",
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
  return scene(async ({ selectById, byId, need, until, canvas, tidy }, id, form) => {
    await selectById(id);
    const button = () => need(`wenu-transformation [data-type=${form}]`);
    button().click();
    await until(() => button().ariaPressed === "true", 300);
    const text = canvas().getActiveObject() as model.Textbox & { path?: { path: [string][] } };
    const { x, y } = text.getCenterPoint();
    return {
      type: text.type, same: byId(id) === text, shape: text.zunTextPathType, commands: text.path?.path.map(([command]) => command).join("") ?? "", styles: text.zunStyles ?? {}, stroke: text.stroke,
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
  const { scene, check, state } = frame;
  // A look that the text has to keep.
  await scene(({ byId }, id) => void byId(id)!.set({ stroke: "#c2185b" }), state.addedTextId);
  const curved = await shape(frame, "arch");
  const place = /^<g transform="matrix\(([^)]*)\)/.exec(curved.svg)?.[1]?.split(/[\s,]+/).slice(4).map((side) => Math.round(Number(side))) ?? [];
  const { letters } = lettersIn(curved.svg);
  const inPlace = place.length === 2 && place.every((side, i) => Math.abs(side - curved.centre[i]!) <= 1);
  check("curved text exports where it is drawn", inPlace && letters === curved.letters, `${letters} letters at ${place.join()}, the centre is ${curved.centre.join()}`);

  // So far that its dot stands on the page.
  await scene(({ set }) => set(".transform-amount", "70"));
  const read = () => scene(({ byId }, id) => {
    const text = byId(id) as model.FabricObject & { radius: number };
    const { x, y } = text.getCenterPoint();
    return { type: text.type, radius: text.radius, height: text.radius * text.scaleY, centre: [x, y].map(Math.round) };
  }, state.addedTextId);
  const before = await read();
  let during = before;
  const above = (height: number) => placeOf(frame, state.addedTextId, 0, -height);
  await mouse(frame, [await above(before.height), await above(before.height * 0.8), await above(before.height * 0.6)], "left", async () => void (during = await read()));
  const after = await read();
  const stayed = before.centre.every((side, i) => Math.abs(side - after.centre[i]!) <= 1);
  check("a curve can be dragged on the board, and the text follows", during.radius < before.radius && after.radius === during.radius && stayed,
    JSON.stringify({ radius: [before.radius, during.radius, after.radius], stayed }));
  await scene(({ undo }) => undo());
  const undone = await read();
  check("one drag is one undo step", undone.radius === before.radius && undone.type === "curvedText", `radius ${after.radius} → ${undone.radius}, still ${undone.type}`);

  const straight = await shape(frame, "none");
  check("curve converts and keeps identity", curved.type === "curvedText" && curved.same && straight.type === "textbox" && straight.same && straight.stroke === "#c2185b",
    `${curved.type} -> ${straight.type}, same id, outline ${String(straight.stroke)}`);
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
  const { scene, check, state } = frame;
  /** Where its letters are, whatever room its box has around them. */
  const middleOfInk = () => scene(({ byId, canvas }, id) => {
    const { zun_canvas_width: width, zun_canvas_height: height } = canvas();
    const ctx = Object.assign(document.createElement("canvas"), { width, height }).getContext("2d")!;
    byId(id)!.render(ctx);
    const { data } = ctx.getImageData(0, 0, width, height);
    let [x, y, ink] = [0, 0, 0];
    for (let i = 3; i < data.length; i += 4) {
      x += data[i]! * ((i >> 2) % width);
      y += data[i]! * Math.floor((i >> 2) / width);
      ink += data[i]!;
    }
    return { x: x / ink, y: y / ink };
  }, state.addedTextId);
  await shape(frame, "none");
  const before = await middleOfInk();
  const custom = await shape(frame, "custom");
  const after = await middleOfInk();
  const moved = Math.hypot(after.x - before.x, after.y - before.y);
  const straight = custom.type === "textPath" && custom.shape === "custom" && lettersIn(custom.svg).angles === 0 && !custom.styles["pathAnchors"];
  check("Custom starts as a straight line, so turning it on moves nothing", straight && moved <= 2, `${custom.type}, ${custom.shape}, moved by ${moved.toFixed(1)}`);

  const at = (dy: number) => placeOf(frame, state.addedTextId, 0, dy);
  await mouse(frame, [await at(0), await at(-45), await at(-90)]);
  const bent = await scene(({ byId }, id) => {
    const text = byId(id) as model.Textbox;
    return { anchors: text.zunStyles?.["pathAnchors"] as number[] | undefined, svg: text.toSVG() };
  }, state.addedTextId);
  const [, y0, , middle, , y2] = bent.anchors ?? [];
  check("dragging the middle anchor bends the line, leaving the ends alone", Math.abs(middle! + 90) <= 2 && y0 === 0 && y2 === 0, JSON.stringify(bent.anchors));
  const { letters, angles } = lettersIn(bent.svg);
  check("the letters follow the dragged line, not just the guide", letters === custom.letters && angles > 2, `${letters} glyphs for ${custom.letters} letters, ${angles} different angles`);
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
