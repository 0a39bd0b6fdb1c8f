/** Fields for colours, and the style of single letters. */
import type { model } from "@wenucraft/canvas-engine";
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "colour inputs stay inside their container",
  "one way to pick a colour, not two",
  "range styling applies to the range only",
  "range colour applies to the range only",
  "mixed colours are flagged, swatch shows a drawn colour",
  "style changes are undoable",
  "styled text still exports as vector",
  "letter colours: change, apply, clear",
  "follow object copies and centres on its leader",
  "feedback edits undo exactly",
  "null letter-style lines (orvane data) do not break the palette",
] as const;
type Run = FrameOf<typeof checks>;

export const lettering: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
  },
  async run(frame: Run) {
    await colourFields(frame);
    await styledRange(frame);
    const undone = [await letterColours(frame), await following(frame)];
    frame.check("feedback edits undo exactly", undone.every(({ restored }) => restored), `${undone.map(({ steps }) => steps).join(" and ")} undo step(s)`);
    await palette(frame);
  },
};

async function colourFields({ scene, check }: Run): Promise<void> {
  const { measured, bare } = await scene(async ({ texts, objects, select, all }) => {
    const measured: number[] = [];
    const end = (element: Element) => element.getBoundingClientRect().right;
    for (const object of [texts()[0]!, objects().findLast(({ type }) => type === "rect")!, null]) {
      await select(...(object ? [object] : []));
      const fields = all("wenu-color-field").filter((field) => field.offsetWidth > 0);
      measured.push(...fields.map((field) => Math.round(Math.max(...[...field.querySelectorAll("input")].map(end)) - end(field.parentElement!))));
    }
    await select(texts()[0]!);
    // Letters and the colours of a drawing have rows of their own.
    const bare = all("wenu-inspector input[type=color]").filter((input) => !input.closest("wenu-color-field, .svg-colours, .letter"));
    return { measured, bare: bare.length };
  });
  const worst = Math.max(...measured);
  check("colour inputs stay inside their container", measured.length >= 3 && worst <= 0, JSON.stringify({ measured: measured.length, worstOverflow: worst }));
  check("one way to pick a colour, not two", bare === 0, `${bare} bare colour input(s) outside the shared field`);
}

async function styledRange({ scene, check, state }: Run): Promise<void> {
  const styled = await scene(async ({ selectById, byId, canvas, find, need, tidy, press, set, wait }, id) => {
    await selectById(id);
    const text = byId(id) as model.Textbox;
    text.enterEditing();
    text.setSelectionStart(0);
    text.setSelectionEnd(3);
    text.fire("selection:changed");
    canvas().fire("text:selection:changed", { target: text } as never);
    await wait(300);
    const hint = tidy(find("wenu-text-style .hint")?.textContent);
    await press("Italic");
    await set("wenu-color-field input[type=color]", "#e0218a");
    const letters = text.styles[0] ?? {};
    const seen = {
      italic: [0, 2, 3].map((index) => letters[index]?.fontStyle === "italic"), colour: [0, 3].map((index) => letters[index]?.fill === "#e0218a"),
      whole: text.fontStyle,
    };
    text.exitEditing();
    await wait(300);
    const panel = tidy(find("wenu-inspector")?.textContent);
    const swatch = need<HTMLInputElement>("wenu-inspector input[type=color]").value;
    // Not quite one of them, so that each can be chosen for the whole text.
    const looksLike = (colour: unknown) => Math.abs(parseInt(String(colour).slice(1), 16) - parseInt(swatch.slice(1), 16)) === 0x10000;
    return { ...seen, hint, mixed: panel.includes("Several colours"), swatch, drawn: looksLike("#e0218a") || looksLike(text.fill) };
  }, state.addedTextId);
  const onlyThere = styled.italic.join() === "true,true,false" && styled.whole !== "italic";
  check("range styling applies to the range only", onlyThere && styled.hint.includes("1–3"), `${styled.hint}; chars 1-3 italic, 4 not`);
  check("range colour applies to the range only", styled.colour.join() === "true,false");
  check("mixed colours are flagged, swatch shows a drawn colour", styled.mixed && styled.drawn, `swatch ${styled.swatch}`);

  const undone = await scene(async ({ undo, byId }, id) => {
    await undo();
    return (byId(id) as model.Textbox).styles[0]?.[0] ?? {};
  }, state.addedTextId);
  check("style changes are undoable", !undone.fill && undone.fontStyle === "italic", "undo removed the range colour, kept the italic before it");

  const exported = await scene(async ({ save, wenu }, id) => {
    await save();
    return wenu.exportPdf(id, { pages: "1" });
  }, state.designId);
  const route = exported?.pages[0]?.route;
  check("styled text still exports as vector", route === "vector" && exported!.fonts > 0, `page 1: ${route}, ${exported?.fonts} font(s)`);
}

async function letterColours({ scene, check }: Run) {
  const seen = await scene(async ({ texts, select, set, need, wait, pageText, undoTo }) => {
    const text = texts()[0]!;
    await select();
    const start = pageText();
    await select(text);
    await set(".letter input", "#ff0000");
    const change = text.styles[0]?.[0]?.fill === "#ff0000";
    const click = async (selector: string) => {
      need(`wenu-inspector ${selector}`).click();
      await wait(300);
    };
    await click(".apply-multi");
    const apply = (text.zunMultipleStyles ?? "").includes("#ff0000");
    await click(".clear-multi");
    const clear = JSON.stringify(text.styles) === "{}" && text.zunMultipleStyles === "{}";
    return { found: { change, apply, clear }, undone: { steps: await undoTo(start), restored: pageText() === start } };
  });
  check("letter colours: change, apply, clear", Object.values(seen.found).every(Boolean), JSON.stringify(seen.found));
  return seen.undone;
}

async function following({ scene, check }: Run) {
  const seen = await scene(async ({ texts, select, set, idOf, pageText, undoTo }) => {
    await select();
    const start = pageText();
    const [leader, follower] = [texts()[0]!, texts()[3]!];
    await select(follower);
    await set("select.follow", idOf(leader));
    const [a, b] = [leader.getCenterPoint(), follower.getCenterPoint()];
    const found = { sameText: leader.text === follower.text, apart: [a.x - b.x, a.y - b.y].map(Math.round) };
    return { found, undone: { steps: await undoTo(start), restored: pageText() === start } };
  });
  const { sameText, apart } = seen.found;
  check("follow object copies and centres on its leader", sameText && apart.every((distance) => Math.abs(distance) <= 1), JSON.stringify(seen.found));
  return seen.undone;
}

async function palette({ scene, check }: Run): Promise<void> {
  const offered = await scene(async ({ texts, select, until, find }) => {
    const text = texts()[0]!;
    const kept = text.styles;
    text.styles = { 0: null, 1: { 0: { fill: "#123457" } } } as never;
    await select(text);
    const found = await until(() => find('wenu-inspector .fill-colour .chip[title="#123457"]'));
    text.styles = kept;
    await select();
    return Boolean(found);
  });
  check("null letter-style lines (orvane data) do not break the palette", offered);
}
