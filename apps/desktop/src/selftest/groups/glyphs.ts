/** Every character that a font has, to look through and to put into a text. */
import type { model } from "@wenucraft/canvas-engine";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "character map lists the font's characters, drawn in it",
  "Glyphs lists what the font has, grouped, and searches it",
  "a character is inserted, and undoes",
  "a glyph is inserted at the cursor",
] as const;
type Run = FrameOf<typeof checks>;

export const glyphs: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await frame.scene(async ({ texts, select, need, until, find }) => {
      await select(texts()[0]!);
      need("wenu-text-style .glyphs").click();
      await until(() => find("wenu-glyphs-dialog .glyph"));
    });
  },
  async run(frame: Run) {
    await searching(frame);
    await inserting(frame);
  },
};

async function searching({ scene, check, capture }: Run): Promise<void> {
  const seen = await scene(async ({ all, texts, need, enter, wait, find, tidy }) => {
    const cells = () => all("wenu-glyphs-dialog .glyph");
    const search = async (text: string) => {
      enter(need<HTMLInputElement>("wenu-glyphs-dialog .glyph-search"), text);
      await wait(400);
      return cells();
    };
    const family = texts()[0]!.fontFamily.split(",")[0]!;
    const first = cells()[0]!;
    const [code, total] = [/U\+[0-9A-F]{4,}/.exec(first.title)?.[0] ?? "", cells().length];
    const inFont = getComputedStyle(first).fontFamily.includes(family);
    const groups = all("wenu-glyphs-dialog .group").map((title) => tidy(title.textContent));
    const found = (await search(code.slice(2))).map(({ title }) => title);
    await search("zzzz-not-a-glyph");
    const none = [cells().length, tidy(find("wenu-glyphs-dialog .note")?.textContent)];
    await search("");
    return { total, inFont, groups, code, found: found.length, foundIt: found.some((title) => title.includes(code)), none };
  });
  check("character map lists the font's characters, drawn in it", seen.total > 20 && seen.inFont, `${seen.total} character(s) in ${seen.groups.join(" / ")}`);
  check("Glyphs lists what the font has, grouped, and searches it",
    seen.groups.length > 0 && seen.code !== "" && seen.foundIt && seen.found < seen.total && seen.none[0] === 0 && seen.none[1] !== "",
    JSON.stringify({ code: seen.code, found: seen.found, nothing: seen.none[1] }));
  await capture("app-glyphs.png");
}

async function inserting({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ all, texts, idOf, byId, need, until, find, undo, select, tidy, wait }) => {
    const id = idOf(texts()[0]!);
    const text = () => byId(id) as model.Textbox;
    const before = text().text;
    const last = all("wenu-glyphs-dialog .glyph").at(-1)!;
    const character = tidy(last.textContent);
    last.click();
    await until(() => text().text !== before, 200);
    const atEnd = text().text === before + character;
    const close = async () => {
      need("wenu-glyphs-dialog .actions button").click();
      await until(() => !find("wenu-glyphs-dialog"), 200);
    };
    await close();
    await undo();
    const undone = text().text === before;

    await select(text());
    text().enterEditing();
    text().setSelectionStart(2);
    text().setSelectionEnd(2);
    await wait(200);
    need("wenu-text-style .glyphs").click();
    const glyph = (await until(() => find("wenu-glyphs-dialog .glyph")))!;
    const inserted = tidy(glyph.textContent);
    glyph.click();
    await until(() => text().text !== before, 200);
    const after = text().text;
    await close();
    return { character, atEnd, undone, inserted, before, after };
  });
  const { inserted, before, after } = seen;
  check("a character is inserted, and undoes", seen.atEnd && seen.undone, `inserted "${seen.character}"`);
  check("a glyph is inserted at the cursor", inserted !== "" && after === before.slice(0, 2) + inserted + before.slice(2), JSON.stringify({ inserted, before, after }));
}
