/** A first edit, its way into the library, and new elements. */
import { readFileSync } from "node:fs";
import { addElements, coverFile, openExample } from "../example-design";
import { inTime } from "../../page-driver/in-time";
import type { FrameOf, Group } from "../group";

const checks = [
  "selects an element",
  "inspector shows properties",
  "fonts are listed by name",
  "a masking shape says so",
  "edit reaches the canvas",
  "opacity slider applies",
  "save button appears when dirty",
  "edit persisted to the vault",
  "a save keeps every element in its place",
  "stored document stays portable",
  "the cover follows a save",
  "toolbar offers element types",
  "adds text and shape",
  "new element is selected",
  "toolbar shapes can be edited",
  "added elements persist",
  "delete button removes elements",
  "save re-enabled after restore edit",
  "restores the design it edited",
] as const;
type Run = FrameOf<typeof checks>;

export const editing: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    const picked = await editingAText(frame);
    await savingIt(frame);
    const added = await addingElements(frame);
    if (picked) await restoring(frame, picked, added);
  },
};

const NEW_TEXT = "EDITED BY SELFTEST";

interface PickedText {
  id: string;
  text: string;
}

async function editingAText({ scene, check, missing }: Run): Promise<PickedText | null> {
  const picked = await scene(async ({ canvas, select, idOf }) => {
    const text = canvas().getObjects().find((object) => String((object as { text?: unknown }).text ?? "").trim());
    if (!text) return null;
    await select(text);
    return { id: idOf(text), text: (text as unknown as { text: string }).text };
  });
  check("selects an element", picked, picked ? `"${picked.text.slice(0, 24)}"` : "no text element found");
  if (picked?.text === NEW_TEXT) {
    missing("vault is clean before editing", "an earlier run left its edit behind: make a fresh library with npm run seed");
  }

  const shown = await scene(async ({ find, all, until, tidy }) => {
    await until(() => find("wenu-inspector .panel"));
    const kind = tidy(find("wenu-inspector .kind")?.textContent);
    return { panel: Boolean(find("wenu-inspector .panel")), labels: all("wenu-inspector label").length, kind };
  });
  check("inspector shows properties", shown.panel && shown.labels >= 4, `${shown.labels} field(s), kind=${shown.kind}`);

  const font = await scene(({ find, tidy, canvas }) => ({
    label: tidy(find("wenu-font-picker .current span")?.textContent),
    family: String((canvas().getActiveObject() as { fontFamily?: string } | undefined)?.fontFamily).split(",")[0],
  }));
  check("fonts are listed by name", font.label && !font.label.startsWith("zunFont"), `"${font.label}" for ${font.family}`);

  const mask = await scene(async ({ canvas, find, select, until, idOf }) => {
    const objects = canvas().getObjects();
    const plain = canvas().getActiveObject()!;
    const holder = objects.find((object) => objects.some(({ clipPath }) => clipPath && idOf(clipPath) === idOf(object)));
    const says = () => Boolean(find("wenu-inspector")?.textContent?.includes("is clipped to this shape"));
    if (holder) await select(holder);
    const told = holder && (await until(says));
    await select(plain);
    return { told: Boolean(told), silent: Boolean(await until(() => !says())) };
  });
  check("a masking shape says so", mask.told && mask.silent, "explains why the swatch differs from what is drawn");

  const edited = await scene(async ({ find, enter, canvas }, text) => {
    const field = find<HTMLTextAreaElement>("wenu-inspector textarea");
    if (field) enter(field, text);
    return String((canvas().getActiveObject() as { text?: string } | undefined)?.text);
  }, NEW_TEXT);
  check("edit reaches the canvas", edited === NEW_TEXT, `canvas text = "${edited.slice(0, 28)}"`);

  const opacity = await scene(({ find, enter, canvas }) => {
    const range = find<HTMLInputElement>("wenu-inspector .opacity input[type=range], wenu-inspector input.opacity[type=range]");
    if (range) enter(range, "0.5");
    return range ? (canvas().getActiveObject()?.opacity ?? null) : null;
  });
  check("opacity slider applies", opacity !== null && Math.abs(opacity - 0.5) < 0.01);
  return picked;
}

async function savingIt(frame: Run): Promise<void> {
  const { scene, check, app, state } = frame;
  const cover = readFileSync(coverFile(frame));
  const stored = () => scene(async ({ wenu }, id) => (await wenu.loadDesign(id)).pages[0]!.elements, state.designId);
  const before = await stored();
  const offered = await scene(async ({ buttons, until }) => {
    const save = () => buttons("header").find((button) => button.textContent?.includes("Save"));
    const enabled = save()?.disabled === false;
    save()?.click();
    await until(() => save()?.textContent?.includes("Saved"), 1500);
    return enabled;
  });
  check("save button appears when dirty", offered);
  const after = await stored();
  check("edit persisted to the vault", after.some(({ text }) => text === NEW_TEXT), `reloaded contains "${NEW_TEXT}"`);
  const order = (elements: typeof after) => elements.map(({ id }) => id).join();
  check("a save keeps every element in its place", order(after) === order(before), `${before.length} -> ${after.length} in the vault`);
  const document = JSON.stringify(app.vault.get(state.designId)?.document ?? null);
  check("stored document stays portable", document.includes(NEW_TEXT) && !document.includes("wenu://"), "no address of this computer in it");
  const redrawn = await inTime(() => !readFileSync(coverFile(frame)).equals(cover));
  check("the cover follows a save", redrawn, redrawn ? "its picture has changed" : "still the picture from before");
}

/** Answers the ids of the new elements. */
async function addingElements(frame: Run): Promise<string[]> {
  const { scene, check, state } = frame;
  const added = await addElements(frame);
  const offersAll = ["text", "rectangle", "ellipse", "line", "svg", "qr code", "image"].every((kind) => added.offers.some((title) => title.toLowerCase().includes(kind)));
  check("toolbar offers element types", offersAll && added.offers.length === 7, added.offers.join(" · "));
  check("adds text and shape", added.count === state.baseCount + 2, `${state.baseCount} -> ${added.count} (${added.types.join(", ")})`);
  check("new element is selected", added.active, `active = ${added.active}`);

  const fill = await scene(async ({ selectById, need, enter, canvas, until }, id) => {
    await selectById(id);
    enter(need<HTMLInputElement>("wenu-inspector input[type=color]"), "#12ab34", "change");
    await until(() => canvas().getActiveObject()?.fill === "#12ab34", 200);
    return canvas().getActiveObject()?.fill;
  }, added.ids[1]!);
  check("toolbar shapes can be edited", fill === "#12ab34", "fill applied");
  return added.ids;
}

/** The way back, as a person goes it. */
async function restoring({ scene, check, app, state }: Run, picked: PickedText, added: string[]): Promise<void> {
  const stored = () => app.vault.get(state.designId)!.document.pages[0]!.elements;
  await scene(({ save }) => save());
  check("added elements persist", stored().length === state.baseCount + 2, `vault page has ${stored().length} element(s)`);
  const left = await scene(async ({ selectById, press, count, save }, ids) => {
    for (const id of ids) {
      await selectById(id);
      await press("Delete element");
    }
    await save();
    return count();
  }, added);
  check("delete button removes elements", left === state.baseCount && stored().length === left, `back to ${left} object(s), expected ${state.baseCount}`);
  const offered = await scene(async ({ selectById, need, enter, until, save }, { id, text }) => {
    const button = need<HTMLButtonElement>("header .save");
    const before = button.disabled;
    await selectById(id);
    enter(need<HTMLTextAreaElement>("wenu-inspector textarea"), text);
    enter(need<HTMLInputElement>("wenu-inspector input.opacity"), "1", "change");
    const after = Boolean(await until(() => !button.disabled));
    await save();
    return { before: !before, after };
  }, picked);
  check("save re-enabled after restore edit", !offered.before && offered.after, JSON.stringify(offered));
  const words = String(stored().find(({ id }) => String(id) === picked.id)?.text);
  check("restores the design it edited", words === picked.text && stored().length === state.baseCount, `text back to "${words.slice(0, 20)}", ${stored().length} element(s)`);
}
