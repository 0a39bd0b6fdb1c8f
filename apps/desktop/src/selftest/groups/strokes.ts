/** Strokes: as thick on every kind of element, and kept by copies. */
import { join } from "node:path";
import type { model } from "@wenucraft/canvas-engine";
import { answering } from "../../page-driver/answers";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "one stroke width means one thickness on a text, a picture and a shape",
  "at three times the size a shape and a picture get the same stroke, a text a larger one",
  "measuring the strokes left nothing behind",
  "a duplicated element keeps its stroke",
  "a pasted element keeps its stroke",
  "the stroke checks took their elements away again",
  "a stroke survives grouping and ungrouping",
  "the grouping check took its elements away again",
] as const;
type Run = FrameOf<typeof checks>;

export const strokes: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    await thickness(frame);
    await copies(frame);
  },
};

async function thickness({ scene, check, app }: Run): Promise<void> {
  const icon = join(app.places.APP_ASSETS, "icons/resize_1.png");
  const seen = await answering(app, { forcedImagePath: icon }, () => scene(async ({ add, select, canvas, objects, need, enter, wait, pageText, undoTo }) => {
    await select();
    const start = pageText();
    const [text, shape, picture] = [await add("Add a text box"), await add("Add a rectangle"), await add("Add an image")];
    (text as model.Textbox).set({ text: "H", fontSize: 60, width: 60 });
    shape.set({ width: 60, height: 60 });
    /** How far the element's ink reaches across an otherwise empty page. */
    const inkWidth = (element: model.FabricObject) => {
      const { backgroundColor } = canvas();
      const shown = objects().filter((other) => other !== element && other.visible);
      for (const other of shown) other.visible = false;
      canvas().backgroundColor = "";
      const drawn = canvas().toCanvasElement(1);
      canvas().backgroundColor = backgroundColor;
      for (const other of shown) other.visible = true;
      const { data, width } = drawn.getContext("2d")!.getImageData(0, 0, drawn.width, drawn.height);
      let [left, right] = [Infinity, -1];
      for (let i = 3; i < data.length; i += 4) {
        if (data[i]! < 128) continue;
        const x = ((i - 3) / 4) % width;
        left = Math.min(left, x);
        right = Math.max(right, x);
      }
      return right - left + 1;
    };
    const growth = async (element: model.FabricObject, scale: number) => {
      element.set({ scaleX: scale, scaleY: scale, left: 250, top: 400 });
      element.setCoords();
      await select(element);
      const toggle = async () => {
        need("wenu-effects .fx-stroke").click();
        await wait(400);
      };
      const off = inkWidth(element);
      await toggle();
      enter(need<HTMLInputElement>("wenu-effects .group wenu-slider .value"), "40", "change");
      await wait(400);
      const on = inkWidth(element);
      await toggle();
      return (on - off) / 2;
    };
    const once = { shape: await growth(shape, 1), text: await growth(text, 1), picture: await growth(picture, 1) };
    const thrice = { shape: await growth(shape, 3), text: await growth(text, 3), picture: await growth(picture, 3) };
    await undoTo(start, 40);
    return { once, thrice, restored: pageText() === start };
  }));
  const { once, thrice } = seen;
  const same = Object.values(once);
  check("one stroke width means one thickness on a text, a picture and a shape", Math.min(...same) > 2 && Math.max(...same) - Math.min(...same) <= 1, JSON.stringify(once));
  const times = (kind: keyof typeof once) => thrice[kind] / once[kind];
  check("at three times the size a shape and a picture get the same stroke, a text a larger one",
    Math.abs(times("shape") - 1) < 0.2 && Math.abs(times("text") - 3) < 0.3 && Math.abs(times("picture") - 1) < 0.2, JSON.stringify(thrice));
  check("measuring the strokes left nothing behind", seen.restored);
}

async function copies({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ add, select, objects, byId, idOf, canvas, need, enter, wait, count, until, shortcut, pageText, undoTo }) => {
    await select();
    const start = pageText();
    const width = (object: model.FabricObject | undefined) => (object?.zunStyles?.strokeChecked ? object.zunStyles.strokeValue : undefined);
    const restored = async () => (await undoTo(start, 40), pageText() === start);
    const stroked = async () => {
      const rect = await add("Add a rectangle");
      need("wenu-effects .fx-stroke").click();
      await wait(300);
      enter(need<HTMLInputElement>("wenu-effects .group wenu-slider .value"), "12", "change");
      await wait(300);
      return rect;
    };
    const rect = await stroked();
    const original = width(rect);
    const another = async (code: string) => {
      const before = count();
      shortcut(code);
      await until(() => count() > before, 300);
      return width(objects().at(-1));
    };
    const copy = await another("KeyD");
    await select(rect);
    globalThis.zunCopyObject = null;
    shortcut("KeyC");
    await until(() => globalThis.zunCopyObject, 200);
    const pasted = await another("KeyV");
    const tidy = [await restored()];

    const member = await stroked();
    await select(member, await add("Add an ellipse"));
    shortcut("KeyG");
    const grouped = Boolean(await until(() => canvas().getActiveObject()?.type === "group", 300));
    shortcut("KeyG", { shift: true });
    await until(() => byId(idOf(member)), 300);
    const ungrouped = width(byId(idOf(member)));
    tidy.push(await restored());
    return { original, copy, pasted, grouped, ungrouped, tidy };
  });
  check("a duplicated element keeps its stroke", seen.original === 12 && seen.copy === 12, JSON.stringify({ original: seen.original, copy: seen.copy }));
  check("a pasted element keeps its stroke", seen.original === 12 && seen.pasted === 12, JSON.stringify({ original: seen.original, pasted: seen.pasted }));
  check("a stroke survives grouping and ungrouping", seen.grouped && seen.ungrouped === 12, JSON.stringify({ grouped: seen.grouped, kept: seen.ungrouped }));
  check("the stroke checks took their elements away again", seen.tidy[0]);
  check("the grouping check took its elements away again", seen.tidy[1]);
}
