/** Several strokes and shadows on one element, gradients on pictures, and a look handed on to others. */
import { readFileSync } from "node:fs";
import type { model } from "@wenucraft/canvas-engine";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "every stroke is drawn around the letters, not offset like a shadow",
  "a text takes several strokes and several shadows",
  "three strokes and three shadows, reordered, one switched off",
  "the look pastes onto another text, its words untouched",
  "undo and redo cover pasting a style",
  "the layers survive saving and reopening the design",
  "export keeps every stroke layer",
  "layer style pastes the look onto a picture, leaving the picture itself alone",
  "layer style pastes every stroke layer onto another text",
  "pictures offer gradient and stroke in the inspector",
  "picture gradient and stroke draw on the board, picture stays centred",
  "picture effects undo",
] as const;
type Run = FrameOf<typeof checks>;

export const layerStyles: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    const id = await layers(frame);
    await pasted(frame, id);
    await onPictures(frame);
  },
};

/** Answers the id of a text with three strokes and three shadows, which are saved. */
async function layers({ scene, check, app, state }: Run): Promise<string> {
  const seen = await scene(async ({ texts, select, idOf, byId, need, all, canvas, wait, shortcut, undo, until }) => {
    const [from, to] = texts() as [model.Textbox, model.Textbox];
    const click = async (selector: string) => {
      need(`wenu-effects ${selector}`).click();
      await wait(300);
    };
    const counts = (id: string) => {
      const { strokeChecked, strokeLayers = [], shadowChecked, shadowLayers = [] } = byId(id)?.zunStyles ?? {};
      return [strokeChecked ? 1 + strokeLayers.length : 0, shadowChecked ? 1 + shadowLayers.length : 0].join();
    };
    await select(from);
    for (const button of [".fx-stroke", ".stroke-add", ".stroke-add"]) await click(button);
    const several = { shown: all("wenu-effects .layer").length, widths: [from.strokeWidth, ...from.zunStyles!.strokeLayers!.map(({ width }) => width!)], afterRemoval: "" };
    await click(".stroke-remove");
    several.afterRemoval = counts(idOf(from));
    for (const button of [".stroke-add", ".fx-shadow", ".shadow-add", ".shadow-add"]) await click(button);
    const stacked = counts(idOf(from));

    /** The middles of both outlines' colours, apart. */
    const rings = async (green: number, blue: number) => {
      const kept = from.zunStyles;
      from.zunStyles = { ...kept, shadowChecked: false, shadowLayers: [], strokeLayers: [{ color: "#00c853", width: green, opacity: 1, enabled: true }, { color: "#2962ff", width: blue, opacity: 1, enabled: true }] };
      from.dirty = true;
      canvas().renderAll();
      await wait(300);
      const drawn = canvas().toCanvasElement(1);
      const { data, width } = drawn.getContext("2d")!.getImageData(0, 0, drawn.width, drawn.height);
      from.zunStyles = kept;
      from.dirty = true;
      const middle = (colour: number[]) => {
        const box = [Infinity, Infinity, -1, -1] as [number, number, number, number];
        for (let i = 0; i < data.length; i += 4) {
          if (colour.some((channel, at) => Math.abs(data[i + at]! - channel) > 40)) continue;
          const [x, y] = [(i / 4) % width, Math.floor(i / 4 / width)];
          box[0] = Math.min(box[0], x);
          box[1] = Math.min(box[1], y);
          box[2] = Math.max(box[2], x);
          box[3] = Math.max(box[3], y);
        }
        return [(box[0] + box[2]) / 2, (box[1] + box[3]) / 2] as const;
      };
      const [a, b] = [middle([0, 200, 83]), middle([41, 98, 255])];
      return [Math.abs(a[0] - b[0]), Math.abs(a[1] - b[1])];
    };
    const apart = [await rings(12, 18), await rings(36, 54)];

    const widths = () => from.zunStyles!.strokeLayers!.map(({ width }) => width).join();
    const before = widths();
    await click(".layer .up");
    const reordered = widths() !== before;
    await click(".stroke-enabled");
    const off = from.zunStyles!.strokeLayers!.filter(({ enabled }) => enabled === false).length;
    const still = counts(idOf(from));

    shortcut("KeyC", { alt: true });
    await wait(300);
    const words = to.text;
    await select(to);
    shortcut("KeyV", { alt: true });
    await until(() => counts(idOf(to)) === still, 300);
    const pasted = { words: to.text === words, layers: counts(idOf(to)), font: to.fontFamily === from.fontFamily };
    await undo();
    const undone = counts(idOf(to));
    shortcut("KeyZ", { shift: true });
    await until(() => counts(idOf(to)) !== undone, 300);
    return { id: idOf(from), several, stacked, apart, reordered, off, still, pasted, undone, redone: counts(idOf(to)) };
  });
  const growth = seen.apart[0]!.map((distance, i) => Math.abs(seen.apart[1]![i]! - distance));
  check("every stroke is drawn around the letters, not offset like a shadow", growth.every((by) => by <= 3), `rings sit ${seen.apart.join(" px and ")} px apart`);
  const { shown, widths, afterRemoval } = seen.several;
  check("a text takes several strokes and several shadows",
    shown === 2 && widths.length === 3 && widths.every((width, i) => width > (widths[i - 1] ?? 0)) && afterRemoval === "2,0" && seen.stacked === "3,3", JSON.stringify(seen.several));
  check("three strokes and three shadows, reordered, one switched off", seen.stacked === "3,3" && seen.reordered && seen.off === 1 && seen.still === "3,3",
    JSON.stringify({ stacked: seen.stacked, reordered: seen.reordered, off: seen.off }));
  check("the look pastes onto another text, its words untouched", seen.pasted.words && seen.pasted.layers === "3,3" && seen.pasted.font, JSON.stringify(seen.pasted));
  check("undo and redo cover pasting a style", seen.undone === "0,0" && seen.redone === "3,3", `layers: 3,3 → undo ${seen.undone} → redo ${seen.redone}`);

  await scene(({ save }) => save());
  const stored = app.vault.get(state.designId)!.document.pages[0]!.elements.find(({ id }) => id === seen.id)?.zunStyles as model.ElementStyles | undefined;
  const kept = { strokes: stored?.strokeLayers?.length, shadows: stored?.shadowLayers?.length, off: stored?.strokeLayers?.filter(({ enabled }) => enabled === false).length };
  check("the layers survive saving and reopening the design", kept.strokes === 2 && kept.shadows === 2 && kept.off === 1, JSON.stringify(kept));
  const svg = await scene(async ({ wenu }, id) => (await wenu.exportSvg(id, { pages: "1" }))!.files[0]!, state.designId);
  const written = new Set([...readFileSync(svg, "utf8").matchAll(/stroke-width[:=]"?\s*([\d.]+)/g)].map(([, width]) => Number(width)).filter(Boolean));
  const drawn = [stored?.strokeValue, ...(stored?.strokeLayers ?? []).filter(({ enabled }) => enabled !== false).map(({ width }) => width)];
  check("export keeps every stroke layer", drawn.length === 2 && drawn.every((width) => written.has(width!)), `stroke widths in the SVG: ${[...written].slice(0, 6).join(", ")}`);
  return seen.id;
}

async function pasted({ scene, check }: Run, id: string): Promise<void> {
  const seen = await scene(async ({ selectById, byId, pictures, texts, select, shortcut, wait, until }, id) => {
    const picture = pictures()[0]!;
    const place = () => [picture.getCenterPoint().x, picture.getCenterPoint().y, picture.width, picture.height, picture.angle, picture.getSrc()].map((value) => (typeof value === "number" ? Math.round(value) : value)).join();
    const before = place();
    byId(id)!.set({ opacity: 0.8 });
    await selectById(id);
    shortcut("KeyC", { alt: true });
    await wait(300);
    await select(picture);
    shortcut("KeyV", { alt: true });
    await until(() => picture.zunStyles?.shadowChecked, 300);
    const onPicture = { untouched: place() === before, type: picture.type, shadow: Boolean(picture.zunStyles?.shadowChecked), opacity: picture.opacity };
    const [another] = texts().filter(({ zunStyles }) => !zunStyles?.strokeLayers?.length);
    const words = another!.text;
    await select(another!);
    shortcut("KeyV", { alt: true });
    await until(() => another!.zunStyles?.strokeChecked, 300);
    return { onPicture, onText: { strokes: another!.zunStyles?.strokeLayers?.length, on: another!.zunStyles?.strokeChecked, kept: another!.text === words && another!.type === "textbox" } };
  }, id);
  const { onPicture, onText } = seen;
  check("layer style pastes the look onto a picture, leaving the picture itself alone", onPicture.untouched && onPicture.type === "image" && onPicture.shadow && onPicture.opacity === 0.8, JSON.stringify(onPicture));
  check("layer style pastes every stroke layer onto another text", onText.strokes === 2 && onText.on && onText.kept, JSON.stringify(onText));
}

async function onPictures({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ pictures, select, find, until, need, wait, pageText, undoTo }) => {
    await select();
    const start = pageText();
    const picture = pictures().at(-1)!;
    await select(picture);
    const offered = ["gradient", "stroke"].every((effect) => find(`wenu-effects .fx-${effect}`));
    const look = () => picture.toCanvasElement({ enableRetinaScaling: false });
    const [before, centre] = [look(), picture.getCenterPoint()];
    for (const effect of ["gradient", "stroke"]) {
      need(`wenu-effects .fx-${effect}`).click();
      await wait(400);
    }
    const strength = Boolean(await until(() => find("wenu-effects .fx-gradient-opacity")));
    const after = look();
    const { x, y } = picture.getCenterPoint();
    const { gradientChecked, strokeChecked } = picture.zunStyles ?? {};
    const found = { saved: gradientChecked && strokeChecked, moved: Math.hypot(x - centre.x, y - centre.y), grew: after.width > before.width, differs: after.toDataURL() !== before.toDataURL() };
    return { offered, strength, found, steps: await undoTo(start), back: pageText() === start };
  });
  const { saved, moved, grew, differs } = seen.found;
  check("pictures offer gradient and stroke in the inspector", seen.offered && seen.strength, JSON.stringify({ offered: seen.offered, strength: seen.strength }));
  check("picture gradient and stroke draw on the board, picture stays centred", saved && moved < 1 && grew && differs, JSON.stringify(seen.found));
  check("picture effects undo", seen.back && seen.steps === 2, `${seen.steps} step(s) back`);
}
