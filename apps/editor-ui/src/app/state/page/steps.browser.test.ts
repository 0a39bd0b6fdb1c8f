import { model } from "@wenucraft/canvas-engine";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { fieldBeside, openDesign, shape, words } from "../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

const picture = (name: string) => `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="80" height="60"><title>${name}</title></svg>`)}`;
const chosen = (name: string) => ({ url: picture(name), name, mime: "image/svg+xml" });

let open: Open;
let now: number;
beforeEach(() => {
  now = 0;
  vi.spyOn(Event.prototype, "timeStamp", "get").mockImplementation(() => now);
});
afterEach(async () => {
  vi.restoreAllMocks();
  await open.close();
});

describe("what is typed into a text", () => {
  const text = () => open.object("t") as model.IText;

  async function typeInto(more: Parameters<typeof words>[2] = {}): Promise<void> {
    open = await openDesign([{ elements: [words("t", "Tea", more)] }]);
    open.bridge.selectLayer("t");
    text().enterEditing();
    await userEvent.keyboard("{End}");
  }
  /** What the open text says after each undo. */
  async function undone(): Promise<string[]> {
    const said = [text().text];
    while (open.bridge.canUndo()) {
      await open.bridge.undo();
      said.push(text().text);
      expect(text().isEditing).toBe(true);
    }
    return said;
  }

  test.each([
    ["at once", ["abc"], ["Teaabc", "Tea"]],
    ["with a pause", ["ab", "pause", "c"], ["Teaabc", "Teaab", "Tea"]],
    ["and deleted in part", ["abc", "{Backspace}{Backspace}", "d"], ["Teaad", "Teaa", "Teaabc", "Tea"]],
    ["at two places", ["ab", "{Home}", "c"], ["cTeaab", "Teaab", "Tea"]],
    ["and a gap by Tab after a pause", ["ab", "pause", "{Tab}", "c"], ["Teaab    c", "Teaab", "Tea"]],
    ["in place of what is selected", ["ab", "{Control>}a{/Control}", "c"], ["c", "Teaab", "Tea"]],
    ["and not by the browser's own undo", ["ab", "{Control>}z{/Control}", "c"], ["Teaabc", "Tea"]],
  ])("%s is taken back step by step, and the text stays open", async (_how, keys, expected) => {
    await typeInto();
    for (const key of keys) {
      if (key === "pause") now += 1000;
      else await userEvent.keyboard(key);
    }
    expect(await undone()).toEqual(expected);
  });

  test("from a spreadsheet, slides or a web page has gaps, as by Tab, but none at the ends of lines or within words, and is one step", async () => {
    const sheet = document.body.appendChild(document.createElement("textarea"));
    sheet.value = "\nCa\u00adke\t3.10 \vJam\t2.50\t";
    sheet.select();
    await userEvent.copy();
    sheet.remove();
    await typeInto();
    const changed = vi.fn();
    text().on("changed", changed);
    await userEvent.paste();
    // Not line by line: a long list would take minutes.
    expect(changed).toHaveBeenCalledOnce();
    await userEvent.keyboard("x");
    const list = "Tea\nCake    3.10\nJam    2.50";
    expect(await undone()).toEqual([`${list}x`, list, "Tea"]);
  });

  test.each([
    ["in place of a price, without its end", "{Control>}a{/Control}", "4.90"],
    ["behind a price, with it: the next one follows", "{End}", "Tea4.90\n"],
  ])("from a single cell comes %s", async (_where, keys, expected) => {
    const cell = document.body.appendChild(document.createElement("textarea"));
    cell.value = "4.90\n";
    cell.select();
    await userEvent.copy();
    cell.remove();
    await typeInto();
    await userEvent.keyboard(keys);
    await userEvent.paste();
    expect(text().text).toBe(expected);
  });

  test("into a new text begins anew once it is taken back", async () => {
    await typeInto({ text: "New text" });
    await userEvent.keyboard("{Control>}a{/Control}Recp");
    await open.bridge.undo();
    await userEvent.keyboard("Reception");
    expect(text().text).toBe("Reception");
  });

  test("goes on behind what was taken back, also while the page still loads", async () => {
    await typeInto();
    await userEvent.keyboard("{ArrowLeft}ab");
    const load = open.engine.reloadCanvas.bind(open.engine);
    vi.spyOn(open.engine, "reloadCanvas").mockImplementationOnce(async (page) => {
      await userEvent.keyboard("My ");
      await load(page);
    });
    await open.bridge.undo();
    await userEvent.keyboard("g");
    expect(text().text).toBe("TeMy ga");
  });

  test("stays open for whoever has gone on to a box while the page still loads, and leaves them there", async () => {
    await typeInto();
    await userEvent.keyboard("a");
    const box = document.body.appendChild(document.createElement("input"));
    const load = open.engine.reloadCanvas.bind(open.engine);
    vi.spyOn(open.engine, "reloadCanvas").mockImplementationOnce((page) => (box.focus(), load(page)));
    await open.bridge.undo();
    await userEvent.keyboard("40");
    box.remove();
    expect([text().text, text().isEditing, box.value]).toEqual(["Tea", true, "40"]);
  });

  test("goes on at the caret once capitals are taken back", async () => {
    await typeInto({ text: "Voß & Jonas" });
    await userEvent.keyboard("{Home}{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}");
    open.bridge.setTextCase("upper");
    await userEvent.keyboard("+");
    expect(text().text).toBe("VOSS +& JONAS");
    await open.bridge.undo();
    await open.bridge.undo();
    await userEvent.keyboard("h");
    expect(text().text).toBe("Voß h& Jonas");
  });

  test("changes its look in steps of its own, and counts as unsaved from the first letter", async () => {
    await typeInto();
    await userEvent.keyboard("!");
    expect(open.bridge.dirty()).toBe(true);
    await userEvent.keyboard("{Shift>}{ArrowLeft}{/Shift}");
    open.bridge.toggleBold();
    const isBold = () => JSON.stringify(text().styles).includes("bold");
    expect([text().text, isBold()]).toEqual(["Tea!", true]);
    await open.bridge.undo();
    expect([text().text, isBold()]).toEqual(["Tea!", false]);
    expect(await undone()).toEqual(["Tea!", "Tea"]);
  });

  test("and deleted again is no step, also where the text gets handles by being selected", async () => {
    await typeInto({ _controlsVisibility: { ml: false, mr: false } });
    await userEvent.keyboard("a");
    now += 1000;
    await userEvent.keyboard("{Backspace}");
    open.bridge.deselect();
    expect(open.bridge.canUndo()).toBe(false);
  });

  test("and pasted over itself is no step, and nothing is offered to be taken back", async () => {
    await typeInto();
    await userEvent.keyboard("{Control>}a{/Control}");
    await userEvent.copy();
    await userEvent.paste();
    expect([text().text, open.bridge.canUndo()]).toEqual(["Tea", false]);
    await userEvent.paste();
    expect([text().text, open.bridge.canUndo()]).toEqual(["TeaTea", true]);
  });

  test("in place of all that a narrow text said stands where that stood", async () => {
    await typeInto({ text: "5", width: 60, fontSize: 90, textAlign: "center" });
    await userEvent.keyboard("{Backspace}6");
    expect(text()).toMatchObject({ text: "6", left: 20, width: 60 });
  });

  test("into a narrow text that was left empty stands where its old words stood", async () => {
    await typeInto({ text: "5", width: 60, fontSize: 90, textAlign: "center" });
    await userEvent.keyboard("{Backspace}");
    open.bridge.serialisePage();
    expect(text()).toMatchObject({ left: 20, width: 60 });
    text().exitEditing();
    text().enterEditing();
    await userEvent.keyboard("6");
    expect(text()).toMatchObject({ text: "6", left: 20, width: 60 });
  });

  test("leaves no text that says nothing, whichever step it is left in", async () => {
    await typeInto();
    await userEvent.keyboard("{Control>}a{/Control}{Backspace}");
    expect(open.bridge.serialisePage()!.elements[0]).toMatchObject({ text: "Enter text here..." });
    await userEvent.keyboard("a");
    expect(await undone()).toEqual(["a", "", "Tea"]);
    await open.bridge.redo();
    await userEvent.keyboard("b");
    expect(text().text).toBe("b");
    await open.bridge.undo();
    open.bridge.deselect();
    expect(text().text).toBe("Enter text here...");
  });

  test("goes on while a picture lands, which is a step between", async () => {
    await typeInto();
    let arrive = () => {};
    const arrived = new Promise<void>((resolve) => (arrive = resolve));
    const load = model.FabricImage.fromURL.bind(model.FabricImage);
    vi.spyOn(model.FabricImage, "fromURL").mockImplementationOnce((...file) => arrived.then(() => load(...file)));
    await userEvent.keyboard("ab");
    const added = open.bridge.addImage(picture("photo"), "photo.svg", "image/svg+xml", { x: 50, y: 40 });
    await userEvent.keyboard("c");
    arrive();
    const photo = open.object((await added)!);
    await userEvent.keyboard("d");
    expect([text().isEditing, text().text, String(photo.getCenterPoint())]).toEqual([true, "Teaabcd", "50,40"]);
    open.bridge.deselect();
    const pages = () => open.canvas.getObjects().map((object) => ("text" in object ? object.text : object.type));
    const undone = [pages()];
    while (open.bridge.canUndo()) {
      await open.bridge.undo();
      undone.push(pages());
    }
    expect(undone).toEqual([["Teaabcd", "image"], ["Teaabc", "image"], ["Teaabc"], ["Tea"]]);
  });
});

test("what is typed beside an arch goes on behind what was taken back, also while the page still loads", async () => {
  open = await openDesign([{ elements: [words("t", "Tea", { styles: { 0: { 2: { fill: "#cc3300" } } } })] }]);
  const { bridge, engine } = open;
  bridge.selectLayer("t");
  bridge.setCurved(true);
  const before = bridge.serialisePage();
  const field = fieldBeside(bridge);
  field.focus();
  await userEvent.keyboard("{End}{Backspace}");
  now += 1000;
  await userEvent.keyboard("b");
  const load = engine.reloadCanvas.bind(engine);
  const reload = vi.spyOn(engine, "reloadCanvas").mockImplementation(async (page) => {
    // The field would be gone with the selection.
    expect(bridge.selection()).toMatchObject({ id: "t" });
    await load(page);
  });
  await Promise.all([bridge.undo(), bridge.undo()]);
  expect(bridge.serialisePage()).toEqual(before);
  reload.mockImplementation(async (page) => {
    await userEvent.keyboard("{Enter}x{Backspace}s");
    await load(page);
  });
  await bridge.redo();
  await userEvent.keyboard("!");
  expect([field.value, bridge.selection()!.text]).toEqual(Array(2).fill("Te\ns!"));
  field.remove();
});

test("what is typed in a field beside the page goes on while a picture lands", async () => {
  open = await openDesign([{ elements: [shape("a")] }]);
  open.bridge.selectLayer("a");
  const field = document.body.appendChild(document.createElement("input"));
  field.focus();
  await open.bridge.addImage(picture("photo"), "photo.svg", "image/svg+xml");
  expect(open.bridge.selection()).toMatchObject({ id: "a" });
  field.remove();
  await open.bridge.addImage(picture("photo"), "photo.svg", "image/svg+xml");
  expect(open.bridge.selection()).toMatchObject({ type: "image" });
});

describe("undo right after", () => {
  const page = () => JSON.stringify(open.bridge.serialisePage());

  test.each<[string, string, (bridge: Open["bridge"]) => Promise<unknown>]>([
    ["a copy", "a", (bridge) => bridge.duplicate()],
    ["a picture", "a", (bridge) => bridge.addImage(picture("new"), "new.svg", "image/svg+xml")],
    ["another picture in its place", "photo", (bridge) => bridge.replaceImage(chosen("new"))],
    ["a background", "a", (bridge) => bridge.setBackgroundImage(picture("new"))],
    ["a pattern", "photo", (bridge) => bridge.setPattern(true)],
    ["work around an operation", "a", (bridge) => bridge.beforeUndo(new Promise((stored) => setTimeout(stored, 20)).then(() => bridge.addShape("rect")))],
  ])("%s takes that back, and not what was done before", async (_what, selected, work) => {
    const photo = { type: "image", id: "photo", src: picture("old"), width: 80, height: 60, zunElementType: "image" };
    open = await openDesign([{ elements: [shape("a"), photo] }]);
    const { bridge } = open;
    bridge.selectLayer(selected);
    bridge.apply({ left: 70 });
    const before = page();
    await Promise.all([work(bridge), bridge.undo()]);
    expect(page()).toBe(before);
    await bridge.redo();
    expect(page()).not.toBe(before);
  });
});

test.each<[string, (bridge: Open["bridge"]) => unknown]>([
  ["a curve", (bridge) => bridge.setCurved(true)],
  ["a line", (bridge) => bridge.setTextPath(true)],
  ["a text that it repeats", (bridge) => bridge.setFollow({ leaderId: "other" })],
])("a text that was moved just before it takes %s is moved still after one undo, and otherwise as it was", async (_what, take) => {
  open = await openDesign([{ elements: [words("t", "Tea"), words("other", "Cake")] }]);
  const { bridge } = open;
  const page = () => JSON.stringify(bridge.serialisePage());
  const first = page();
  bridge.selectLayer("t");
  bridge.nudge(5, 0);
  const moved = page();
  take(bridge);
  await bridge.undo();
  expect(page()).toBe(moved);
  await bridge.undo();
  expect(page()).toBe(first);
});
