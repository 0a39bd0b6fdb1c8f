/** The font menu: found, tried on, picked and uploaded. */
import { join } from "node:path";
import type { model } from "@wenucraft/canvas-engine";
import { answering } from "../../page-driver/answers";
import { openExample, openOwnDesign } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "font menu groups fonts and shows each in its face",
  "font search filters",
  "an uploaded font is named from its file and applied",
  "an uploaded font stays in the library, not reclaimable",
  "changing font undoes",
  "no font name is cut off, and none widens the menu",
  "passing over a font shows it on the text, and leaving puts it back",
  "picking a font keeps it, leaves the menu open, and is one undo",
  "a design that asks for fonts it has no files for can be told apart",
] as const;
type Run = FrameOf<typeof checks>;

export const fonts: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    await menu(frame);
    await tryingOn(frame);
    await uploading(frame);
    await missing(frame);
  },
};

async function menu({ scene, check, capture }: Run): Promise<void> {
  const seen = await scene(async ({ texts, select, need, until, all, tidy, enter }) => {
    await select(texts()[0]!);
    need("wenu-font-picker .current").click();
    const rows = () => all("wenu-font-picker .font");
    await until(() => rows().length > 5 && rows().some((row) => row.querySelector("span")!.style.fontFamily), 600);
    const names = rows().map((row) => row.querySelector("span")!);
    const list = need("wenu-font-picker .list");
    const found = {
      rows: rows().length, groups: all("wenu-font-picker .group").map((title) => tidy(title.textContent)), inFace: names.filter(({ style }) => style.fontFamily).length,
      cut: names.filter((name) => name.scrollHeight > name.clientHeight + 1 && name.clientHeight > 0).map((name) => tidy(name.textContent)), sideways: list.scrollWidth > list.clientWidth + 1,
    };
    const word = tidy(names[0]!.textContent).slice(0, 4);
    enter(need<HTMLInputElement>("wenu-font-picker .font-search"), word);
    await until(() => rows().length < found.rows, 300);
    const matches = rows().map((row) => tidy(row.textContent));
    enter(need<HTMLInputElement>("wenu-font-picker .font-search"), "");
    await until(() => rows().length === found.rows, 300);
    return { ...found, word, matches };
  });
  check("font menu groups fonts and shows each in its face", seen.groups.includes("In this design") && seen.inFace > 0, `${seen.rows} font(s) in ${seen.groups.join(" / ")}, ${seen.inFace} drawn in their own face`);
  const { word, matches } = seen;
  check("font search filters", matches.length > 0 && matches.length < seen.rows && matches.every((name) => name.toLowerCase().includes(word.toLowerCase())), `${seen.rows} -> ${matches.length} for "${word}"`);
  check("no font name is cut off, and none widens the menu", seen.rows > 0 && seen.cut.length === 0 && !seen.sideways, JSON.stringify({ cut: seen.cut, sideways: seen.sideways }));
  await capture("app-fonts.png");
}

async function tryingOn({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ texts, idOf, byId, all, need, find, until, undo, pageText }) => {
    const id = idOf(texts()[0]!);
    const family = () => (byId(id) as model.Textbox).fontFamily.split(",")[0]!;
    const start = pageText();
    const own = family();
    const others = all("wenu-font-picker .font").filter((row) => row.querySelector("span")!.style.fontFamily && row.dataset["family"] !== own);
    others[0]!.dispatchEvent(new MouseEvent("mouseenter"));
    await until(() => family() !== own, 400);
    const hovered = family();
    need("wenu-font-picker .list").dispatchEvent(new MouseEvent("mouseleave"));
    await until(() => family() === own, 400);
    const left = family();
    const wanted = others[1]!.dataset["family"];
    others[1]!.click();
    await until(() => family() === wanted, 300);
    const picked = { took: family() === wanted, stayedOpen: Boolean(find("wenu-font-picker .list")) };
    need("wenu-font-picker .done").click();
    const doneCloses = Boolean(await until(() => !find("wenu-font-picker .list"), 200));
    await undo();
    return { families: [own, hovered, left], picked: { ...picked, doneCloses, oneUndo: pageText() === start } };
  });
  const [own, hovered, left] = seen.families;
  check("passing over a font shows it on the text, and leaving puts it back", hovered !== own && left === own, seen.families.join(" → "));
  check("picking a font keeps it, leaves the menu open, and is one undo", Object.values(seen.picked).every(Boolean), JSON.stringify(seen.picked));
}

async function uploading({ scene, check, app }: Run): Promise<void> {
  const file = join(app.places.folder, "../fixtures/fonts/Roboto-Regular-6.ttf");
  const seen = await answering(app, { forcedFontPaths: [file] }, () => scene(async ({ texts, select, idOf, byId, need, find, until, tidy, undo }) => {
    const id = idOf(texts()[0]!);
    const family = () => (byId(id) as model.Textbox).fontFamily.split(",")[0]!;
    await select(texts()[0]!);
    const before = family();
    need("wenu-font-picker .current").click();
    (await until(() => need("wenu-font-picker .upload"), 300)).click();
    // The menu closes after the upload; until then, a font under the resting pointer may be tried on.
    await until(() => !find("wenu-font-picker .list") && family() !== before);
    const uploaded = { family: family(), label: tidy(need("wenu-font-picker .current span").textContent) };
    await undo();
    return { before, ...uploaded, after: family() };
  }));
  const stored = app.vault.listFonts().find(({ family }) => family === seen.family);
  check("an uploaded font is named from its file and applied", /^zunFont[0-9a-f]{24}$/.test(seen.family) && stored?.name === seen.label && seen.label.startsWith("Roboto"), `${seen.family} "${seen.label}"`);
  const unused = app.vault.listAssets({ orphansOnly: true, limit: 10_000 }).map(({ hash }) => hash);
  check("an uploaded font stays in the library, not reclaimable", stored?.source === "upload" && !unused.some((hash) => stored.ref.includes(hash)));
  check("changing font undoes", seen.after === seen.before, seen.after);
}

async function missing(frame: Run): Promise<void> {
  const told = () => frame.scene(async ({ find, until, tidy }) => {
    const status = () => tidy(find("header .status")?.textContent);
    await until(() => /page/.test(status()));
    return status();
  });
  await frame.win.reload();
  await openExample(frame);
  const whole = await told();
  const text = { type: "textbox", id: "lost", text: "Lost", left: 40, top: 40, width: 200, fontSize: 40, fontFamily: `zunFont${"0".repeat(24)}`, zunElementType: "text" };
  await openOwnDesign(frame, { name: "Selftest lost font", width: 400, height: 300 }, { elements: [text] });
  const lacking = await told();
  frame.check("a design that asks for fonts it has no files for can be told apart", lacking.includes("1 font(s) missing") && whole !== "" && !whole.includes("missing"), `"${whole}" against "${lacking}"`);
}
