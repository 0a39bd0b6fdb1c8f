/** SVG files on the page, as shapes and dropped on the board. */
import { rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { model } from "@wenucraft/canvas-engine";
import { answering } from "../../page-driver/answers";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "adds a shape from an SVG file",
  "an SVG shape takes a colour",
  "recolouring a shape changes this copy and not the drawing it came from",
  "an SVG shape lists its colours",
  "one SVG colour changes every path that uses it",
  "an SVG image lists its file colours",
  "an SVG image recolours to a stored copy, in orvane terms",
  "a picture has no Colour control",
  "SVG colour edits undo",
  "an SVG dropped on the board is added where it lands",
  "a viewBox-only SVG gets its own size and keeps its ratio",
  "the whole SVG shows on the board, no corner cut off",
  "undo takes the dropped SVG off again",
  "the design palette is offered",
  "zooming redraws in the same breath, so nothing blinks",
] as const;
type Run = FrameOf<typeof checks>;

export const drawings: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    await shapes(frame);
    await colours(frame);
    await dropped(frame);
    await zooming(frame);
  },
};

const STAR = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100"><polygon points="50,2 61,38 98,38 68,60 79,96 50,74 21,96 32,60 2,38 39,38" fill="#e33"/></svg>';

async function shapes({ scene, check, app }: Run): Promise<void> {
  const file = join(tmpdir(), `wenu-selftest-star-${process.pid}.svg`);
  writeFileSync(file, STAR);
  try {
    const seen = await answering(app, { forcedShapePath: file }, () => scene(async ({ add, select, set, find, wait, all }) => {
      const star = await add("Add a shape from an SVG file");
      const source = star.zunShapeSrc!;
      await select(star);
      const chips = all("wenu-inspector .fill-colour .chip").length;
      await set(".fill-colour input[type=color]", "#1188ff");
      await wait(200);
      const fill = (star as model.Group).getObjects?.()[0]?.fill ?? star.fill;
      return { kind: star.zunElementType, source, fill, sameSource: star.zunShapeSrc === source, drawing: await (await fetch(source)).text(), chips, panel: Boolean(find("wenu-inspector .panel")) };
    }));
    check("adds a shape from an SVG file", seen.kind === "shape" && /^wenu:\/\/vault\/.+\.svg$/.test(seen.source), `source ${seen.source.split("/").at(-1)}`);
    check("an SVG shape takes a colour", seen.fill === "#1188ff", `fill ${String(seen.fill)}`);
    check("recolouring a shape changes this copy and not the drawing it came from", seen.sameSource && seen.drawing.includes("#e33"), "the stored drawing is still red");
    check("the design palette is offered", seen.chips > 0, `${seen.chips} colour(s)`);
  } finally {
    rmSync(file, { force: true });
  }
}

/** One red is written in two ways. */
const TWO_COLOURS = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 50"><rect width="50" height="50" fill="#FF0000"/><circle cx="75" cy="25" r="20" fill="#00FF00"/><rect x="5" y="5" width="10" height="10" fill="#f00"/></svg>`;

async function colours({ scene, check, app }: Run): Promise<void> {
  const file = join(tmpdir(), `wenu-selftest-two-${process.pid}.svg`);
  writeFileSync(file, TWO_COLOURS);
  try {
    const seen = await answering(app, { forcedShapePath: file, forcedImagePath: file }, () => scene(async ({ select, add, all, enter, wait, until, find, pageText, undoTo }) => {
      await select();
      const start = pageText();
      const fields = () => all<HTMLInputElement>("wenu-inspector .svg-colour");
      const listed = () => fields().map(({ value }) => value);
      const shape = (await add("Add a shape from an SVG file")) as model.Group;
      await until(() => fields().length > 1, 300);
      const ofShape = listed();
      enter(fields()[0]!, "#0000ff", "change");
      await wait(300);
      const fills = shape.getObjects().map(({ fill }) => String(fill).toLowerCase());

      const picture = (await add("Add an image")) as model.FabricImage;
      await until(() => fields().length > 1, 300);
      const ofPicture = listed();
      const source = picture.getSrc();
      enter(fields()[0]!, "#0000ff", "change");
      await until(() => picture.getSrc() !== source, 300);
      const file = await (await fetch(picture.getSrc())).text();
      const found = { ofShape, fills, ofPicture, stored: picture.getSrc() !== source && picture.getSrc().startsWith("wenu:"), zunColors: picture.zunColors, file, colour: Boolean(find("wenu-inspector .fill-colour")) };
      return { ...found, steps: await undoTo(start), back: pageText() === start };
    }));
    check("an SVG shape lists its colours", seen.ofShape.join() === "#ff0000,#00ff00", seen.ofShape.join(" "));
    check("one SVG colour changes every path that uses it", seen.fills.filter((fill) => fill === "#0000ff").length === 2 && seen.fills.includes("#00ff00"), seen.fills.join(" "));
    check("an SVG image lists its file colours", seen.ofPicture.join() === "#ff0000,#00ff00", seen.ofPicture.join(" "));
    const blues = seen.file.match(/#0000ff/gi)?.length;
    check("an SVG image recolours to a stored copy, in orvane terms", seen.stored && seen.zunColors?.join() === "#0000FF,#00FF00" && blues === 2 && !/#f00\b|#ff0000/i.test(seen.file), `zunColors ${JSON.stringify(seen.zunColors)}`);
    check("a picture has no Colour control", !seen.colour);
    check("SVG colour edits undo", seen.back && seen.steps === 4, `${seen.steps} step(s) back`);
  } finally {
    rmSync(file, { force: true });
  }
}

async function dropped({ scene, check }: Run): Promise<void> {
  const corner = (x: number, y: number, fill: string) => `<rect x="${x}" y="${y}" width="10" height="10" fill="${fill}"/>`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 100"><rect width="200" height="100" fill="#ffcc00"/>${corner(0, 0, "#ff0000")}${corner(190, 0, "#00ff00")}${corner(0, 90, "#0000ff")}${corner(190, 90, "#ff00ff")}</svg>`;
  const seen = await scene(async ({ select, canvas, need, count, until, objects, undo, pageText }, svg) => {
    await select();
    const start = pageText();
    const before = count();
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add(new File([svg], "viewbox-only.svg", { type: "image/svg+xml" }));
    const { left, top, width, height } = canvas().upperCanvasEl.getBoundingClientRect();
    const place = { clientX: left + width / 4, clientY: top + height / 4 };
    for (const type of ["dragover", "drop"]) need("wenu-canvas .stage").dispatchEvent(new DragEvent(type, { dataTransfer, ...place, bubbles: true, cancelable: true }));
    await until(() => count() > before);
    const picture = objects().at(-1)! as model.FabricImage;
    const [zoom, , , , panX, panY] = canvas().viewportTransform;
    const { x, y } = picture.getCenterPoint();
    const drawn = picture.toCanvasElement({ enableRetinaScaling: false });
    const ctx = drawn.getContext("2d")!;
    const inside = (x: number, y: number) => [...ctx.getImageData(Math.round(x * drawn.width), Math.round(y * drawn.height), 1, 1).data.slice(0, 3)].map((channel) => (channel > 127 ? 1 : 0)).join("");
    const found = {
      added: count() === before + 1, off: Math.hypot(x - (width / 4 - panX) / zoom, y - (height / 4 - panY) / zoom), src: picture.getSrc().slice(0, 12),
      size: [picture.width, picture.height].map(Math.round), ratio: Math.round((picture.getScaledWidth() / picture.getScaledHeight()) * 100) / 100,
      corners: [inside(0.02, 0.04), inside(0.975, 0.04), inside(0.02, 0.95), inside(0.975, 0.95)],
    };
    await undo();
    return { ...found, undone: pageText() === start };
  }, svg);
  check("an SVG dropped on the board is added where it lands", seen.added && seen.off < 2 && seen.src.startsWith("wenu:"), JSON.stringify({ off: seen.off, src: seen.src }));
  check("a viewBox-only SVG gets its own size and keeps its ratio", seen.size.join() === "200,100" && seen.ratio === 2, `${seen.size.join(" × ")}, ratio ${seen.ratio}`);
  check("the whole SVG shows on the board, no corner cut off", seen.corners.join() === "100,010,001,101", seen.corners.join(" "));
  check("undo takes the dropped SVG off again", seen.undone);
}

async function zooming({ scene, check }: Run): Promise<void> {
  const ink = await scene(({ canvas }) => {
    const count = () => {
      const { width, height } = canvas().lowerCanvasEl;
      const { data } = canvas().contextContainer.getImageData(0, Math.floor(height / 2), width, 1);
      return data.filter((value, i) => i % 4 === 3 && value > 8).length;
    };
    const engine = globalThis.orvaneEngine as { setDimensions(size: { width: number; height: number; zoom: number }): void };
    const { zun_canvas_width: width, zun_canvas_height: height } = canvas();
    // No frame passes between the steps.
    return [count(), ...[1.15, 1.3, 1.1, 0.9, 1].map((zoom) => (engine.setDimensions({ width, height, zoom }), count()))];
  });
  check("zooming redraws in the same breath, so nothing blinks", ink.every((count) => count > 0), `ink across the middle: ${ink.join(", ")}`);
}
