/** Copies, pictures from other programs, and an element's place between the others. */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "a picture on the clipboard is pasted onto the page, and only it",
  "duplicate by keyboard adds a copy, with no Clipboard panel",
  "copy by keyboard fills the clipboard",
  "the Clipboard section is gone from the panel",
  "a pasted element is the one that was copied",
  "send to back / bring to front",
  "align to page centres",
  "clipboard checks leave no residue",
] as const;
type Run = FrameOf<typeof checks>;

export const clipboard: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
  },
  async run(frame: Run) {
    const start = await frame.scene(({ pageText }) => pageText());
    await pastingAPicture(frame);
    await copying(frame);
    await arranging(frame);
    const left = await frame.scene(async ({ undoTo, pageText, count }, page) => ({ steps: await undoTo(page), same: pageText() === page, count: count() }), start);
    frame.check("clipboard checks leave no residue", left.same, `back to ${left.count} object(s) in ${left.steps} step(s)`);
  },
};

async function pastingAPicture({ scene, check, app }: Run): Promise<void> {
  const { clipboard } = app.shell;
  const [text, image] = [await clipboard.readText(), await clipboard.readImage()];
  try {
    await clipboard.writeImage(readFileSync(join(app.places.APP_ASSETS, "icons/control-rotate_1.png")));
    const pasted = await scene(async ({ select, count, until, shortcut, objects, undo }) => {
      await select();
      const before = count();
      shortcut("KeyV");
      await until(() => count() > before);
      const top = objects().at(-1)!;
      const found = { grew: count() - before, isPicture: top.type === "image", named: top.zunName };
      await undo();
      return { ...found, undone: count() === before };
    });
    const isRight = pasted.grew === 1 && pasted.isPicture && pasted.named?.startsWith("Pasted picture") && pasted.undone;
    check("a picture on the clipboard is pasted onto the page, and only it", isRight, JSON.stringify(pasted));
  } finally {
    if (image) await clipboard.writeImage(image.png);
    else if (text) await clipboard.writeText(text);
    else await clipboard.clear();
  }
}

async function copying({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ select, objects, count, shortcut, until, canvas, all }) => {
    const rect = objects().at(-1)!;
    rect.set({ fill: "#123456" });
    await select(rect);
    const before = count();
    shortcut("KeyD");
    await until(() => count() > before);
    const duplicated = count();
    const panels = all("wenu-inspector [data-section]").map((header) => header.dataset["section"]!);
    globalThis.zunCopyObject = null;
    shortcut("KeyC");
    const copied = Boolean(await until(() => globalThis.zunCopyObject));
    shortcut("KeyV");
    await until(() => count() > duplicated);
    return { before, duplicated, panels, copied, pasted: count(), fill: canvas().getActiveObject()?.fill };
  });
  const { before, duplicated, panels, copied, pasted, fill } = seen;
  check("duplicate by keyboard adds a copy, with no Clipboard panel", duplicated === before + 1, `${before} -> ${duplicated} object(s)`);
  check("the Clipboard section is gone from the panel", panels.length > 0 && !panels.includes("clipboard"), panels.join(", "));
  check("copy by keyboard fills the clipboard", copied, "engine clipboard populated");
  check("a pasted element is the one that was copied", pasted === duplicated + 1 && fill === "#123456", `${duplicated} -> ${pasted} object(s), filled ${String(fill)}`);
}

async function arranging({ scene, check }: Run): Promise<void> {
  const { places, total, lefts, centre } = await scene(async ({ canvas, objects, press, count, select }) => {
    const subject = canvas().getActiveObject()!;
    const places = [objects().indexOf(subject)];
    for (const title of ["Send to back", "Bring to front"]) {
      await press(title);
      places.push(objects().indexOf(subject));
    }
    const lefts = [Math.round(subject.left)];
    await press("Centre on the page");
    lefts.push(Math.round(subject.left));
    const centre = Math.round(subject.getCenterPoint().x) === Math.round(canvas().zun_canvas_width / 2);
    await select();
    return { places, total: count(), lefts, centre };
  });
  check("send to back / bring to front", places[1] === 0 && places[2] === total - 1, `index ${places.join(" -> ")}`);
  check("align to page centres", lefts[0] !== lefts[1] && centre, `left ${lefts.join(" -> ")}`);
}
