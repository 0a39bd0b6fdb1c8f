import { execFileSync } from "node:child_process";
import type { model } from "@wenucraft/canvas-engine";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { InPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { onBoard } from "./board";
import { label, PIXEL, shape } from "./designs";
import { openNew, pressQuickly } from "./editor";

let run: RunningApp;
let page: InPage;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
  ({ page } = await openNew(run, "Board", [[shape("a", 50), shape("b", 300), label("Ana")]]));
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});
const { drag, middleOf, press } = onBoard(() => run);

test("an element is cut and pasted by its keys, though a picture was copied before, and brought to the front by the menu's words for it", async () => {
  const ids = () => page(({ objects, idOf }) => objects().map(idOf));
  const before = await ids();
  await run.app.shell.clipboard.writeImage(PIXEL);
  await press(await middleOf("a"));
  await run.window.input.key("KeyX", ["control"]);
  await vi.waitFor(async () => expect(await ids()).toEqual(before.slice(1)));
  await run.window.input.key("KeyV", ["control"]);
  await vi.waitFor(async () => expect(await page(({ objects }) => objects().slice(2).map(({ type }) => type))).toEqual(["rect"]));
  await run.window.input.key("KeyZ", ["control"]);
  await run.window.input.key("KeyZ", ["control"]);
  await vi.waitFor(async () => expect(await ids()).toEqual(before));

  run.app.seams.forcedContextChoice = null;
  const menu = vi.spyOn(run.window, "popupMenu").mockImplementation(async (items) => items.flatMap((item) => ("id" in item && item.label === "Bring to Front" ? item.id! : []))[0]!);
  await press(await middleOf("b"), "right");
  await vi.waitFor(async () => expect((await ids()).at(-1)).toBe("b"));
  menu.mockRestore();
  await run.window.input.key("KeyZ", ["control"]);
  await vi.waitFor(async () => expect(await ids()).toEqual(before));
});

test.each(["Enter", "Tab"])("a place that is typed and left by %s counts, though its box showed the same, rounded", async (key) => {
  await page(({ canvas }) => void canvas().getObjects()[0]!.set({ left: 50.4 }));
  await press(await middleOf("a"));
  await run.click("wenu-transform-controls .pair input");
  await run.window.input.key("KeyA", ["control"]);
  await run.window.input.text("50");
  await run.window.input.key(key);
  await vi.waitFor(async () => expect(await page(({ canvas }) => canvas().getObjects()[0]!.left)).toBe(50));
});

test("a double click takes a number's minus along, and what is typed then replaces both", async () => {
  await page(({ canvas }) => void canvas().getObjects()[0]!.set({ left: -20 }).setCoords());
  await press(await middleOf("a"));
  await run.click("wenu-transform-controls .pair input", 2);
  await run.window.input.text("50");
  await run.window.input.key("Enter");
  await vi.waitFor(async () => expect(await page(({ canvas }) => canvas().getObjects()[0]!.left)).toBe(50));
});

test("what is typed after Tab replaces the height that came with the width, and after Enter or an arrow key what was typed", async () => {
  const { input } = run.window;
  await press(await middleOf("a"));
  await run.click("wenu-transform-controls .size input");
  await input.key("KeyA", ["control"]);
  for (const [typed, key, size] of [["150", "Tab", "150"], ["80", "Enter", "80"], ["60", "ArrowUp", "61"], ["40", "Enter", "40"]] as const) {
    await input.text(typed);
    await input.key(key);
    await vi.waitFor(async () => expect(await page(({ all }) => all<HTMLInputElement>("wenu-transform-controls .size input").map(({ value }) => value))).toEqual([size, size]));
  }
});

test("an element is copied and pasted right after its size was typed, and a number that is chosen in a box is copied as such", async () => {
  const { input } = run.window;
  const count = () => page(({ objects }) => objects().length);
  const before = await count();
  await press(await middleOf("a"));
  await run.click("wenu-transform-controls .size input");
  for (const key of ["KeyA", "KeyC", "KeyV"]) await input.key(key, ["control"]);
  await input.key("Enter");
  for (const key of ["KeyC", "KeyV"]) await input.key(key, ["control"]);
  await vi.waitFor(async () => expect(await count()).toBe(before + 1));
  await input.key("KeyZ", ["control"]);
  await vi.waitFor(async () => expect(await count()).toBe(before));
});

test("an element is duplicated right after its colour was typed, and Enter pressed", async () => {
  const { input } = run.window;
  const fills = () => page(({ objects }) => objects().map(({ fill }) => fill));
  await press(await middleOf("a"));
  await run.click(".fill-colour .hex");
  await input.text("#aa0000");
  await input.key("Enter");
  await input.key("KeyD", ["control"]);
  await vi.waitFor(async () => expect((await fills()).filter((fill) => fill === "#aa0000")).toHaveLength(2));
  await input.key("KeyZ", ["control"]);
});

test("an element is brought to the front right after its place was typed, and Enter pressed; Backspace still means the number", async () => {
  const { input } = run.window;
  const ids = () => page(({ objects, idOf }) => objects().map(idOf));
  const before = await ids();
  await press(await middleOf("a"));
  await run.click("wenu-transform-controls .pair input");
  await input.text("50");
  await input.key("Enter");
  await input.key("Backspace");
  await input.text("50");
  await input.key("Enter");
  await input.key("BracketRight", ["control", "shift"]);
  await vi.waitFor(async () => expect(await ids()).toEqual([...before.slice(1), "a"]));
  await input.key("KeyZ", ["control"]);
  await vi.waitFor(async () => expect(await ids()).toEqual(before));
});

test("a colour is typed after a click on the old one, and goes on being typed after a look at another window", async () => {
  const { input } = run.window;
  const fill = () => page(({ canvas }) => canvas().getObjects()[0]!.fill);
  await press(await middleOf("a"));
  await run.click(".fill-colour .hex");
  // Again, as after fetching the colour from another window.
  await run.click(".fill-colour .hex");
  await input.text("#3a7");
  await page(() => {
    document.hasFocus = () => false;
    for (const event of ["change", "blur"]) document.activeElement!.dispatchEvent(new Event(event));
  });
  expect(await fill()).toBe("#33aa77");
  await page(() => void Reflect.deleteProperty(document, "hasFocus"));
  await input.text("d44");
  await input.key("Tab");
  await vi.waitFor(async () => expect(await fill()).toBe("#3a7d44"));
});

test.each([
  ["place", "wenu-transform-controls .pair input", ["Digit7", "Backspace"]],
  ["half transparent colour", "wenu-inspector input.hex", ["Backspace", "Digit3"]],
])("an element keeps its %s when its box is left as it was", async (_name, box, keys) => {
  const look = { left: 50.4, fill: "rgba(17,34,51,0.5)" };
  await page(({ canvas }, own) => void canvas().getObjects()[0]!.set(own), look);
  for (const id of ["b", "a"]) await press(await middleOf(id));
  await run.click(box);
  for (const key of ["End", ...keys, "Tab"]) await run.window.input.key(key);
  expect(await page(({ canvas }) => canvas().getObjects()[0]!.toObject())).toMatchObject(look);
});

test("the keyboard stays with the design: a slider, a button and a box that is left give it back", async () => {
  await press(await middleOf("a"));
  const opacity = () => page(({ canvas }) => canvas().getObjects()[0]!.opacity);
  await vi.waitFor(() => page(({ need }) => need("input.opacity").scrollIntoView()));
  const slider = await page(({ need, atRest }) => atRest(() => {
    const { left, top, width, height } = need("input.opacity").getBoundingClientRect();
    return { x: left + width - 7, y: top + height / 2, half: (width - 14) / 2 };
  }));
  await drag(slider, { x: -slider.half, y: 0 });
  expect(await opacity()).toBeCloseTo(0.5, 1);
  await run.window.input.key("KeyZ", ["control"]);
  await vi.waitFor(async () => expect(await opacity()).toBe(1));

  await press(await middleOf("a"));
  await run.click("wenu-transform-controls .pair input");
  await run.window.input.key("KeyA", ["control"]);
  await run.window.input.text("70");
  await run.window.input.key("KeyS", ["control"]);
  await vi.waitFor(() => expect(run.app.vault.get("wenu_Board")!.document.pages[0]!.elements[0]).toMatchObject({ left: 70 }));
  for (const key of ["Delete", "Tab"]) await run.window.input.key(key);
  expect(await page(({ canvas }) => canvas().getObjects()[0]!.left)).toBe(70);
  await run.click("wenu-inspector .acts .copy");
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(4));
  await run.window.input.key("Delete");
  expect(await page(({ count }) => count())).toBe(3);
});

test("Escape drops what was typed into a colour's box, and Ctrl+Z what was chosen in a drop-down by keys", async () => {
  const { input } = run.window;
  const before = await page(({ pageText }) => pageText());
  const isAsBefore = (same: boolean) => vi.waitFor(async () => expect(await page(({ pageText }) => pageText()) === before).toBe(same));
  await press(await middleOf("a"));
  await run.click(".fill-colour .hex");
  await input.key("KeyA", ["control"]);
  await input.text("12ab34");
  for (const key of ["Escape", "Delete"]) await input.key(key);
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(2));
  await input.key("KeyZ", ["control"]);
  await isAsBefore(true);

  await press(await middleOf("a"));
  await run.click("wenu-blend-controls input.value");
  for (const key of ["Tab", "Tab", "ArrowDown", "ArrowDown", "Enter"]) await input.key(key);
  await isAsBefore(false);
  await input.key("KeyZ", ["control"]);
  await isAsBefore(true);
});

test("a press on a scroll bar leaves the keyboard with the box that is typed into", async () => {
  await press(await middleOf("a"));
  await run.click("wenu-blend-controls input.value");
  await press(await page(({ need, atRest }) => atRest(() => {
    const { right, top, height } = need("wenu-inspector").getBoundingClientRect();
    return { x: right - 3, y: top + height / 2 };
  })));
  await run.window.input.key("Backspace");
  expect(await page(({ count }) => [count(), document.activeElement!.ariaLabel])).toEqual([3, "Opacity"]);
  await run.window.input.key("Escape");
});

test.each<[string, () => Promise<unknown>]>([
  ["a slider", () => run.click("input.opacity")],
  ["a tick", () => run.click(".fx-shadow")],
  ["a box", async () => {
    await run.click("wenu-blend-controls input.value");
    await run.window.input.key("KeyA", ["control"]);
    await run.window.input.text("40");
    await run.window.input.key("Enter");
  }],
  ["a drop-down", async () => {
    await run.click("select.blend-mode");
    await run.click("select.blend-mode option[value=multiply]");
  }],
  ["a drop-down whose list was used by keys", async () => {
    await run.click("select.blend-mode");
    for (const key of ["ArrowDown", "Enter"]) await run.window.input.key(key);
  }],
  ["a colour", async () => {
    await run.click(".fill-colour .swatch");
    await page(async ({ until, need }) => {
      const swatch = need(".fill-colour .swatch");
      for (const type of ["input", "change"]) swatch.addEventListener(type, () => (document.title = type), { once: true });
      await until(() => swatch.matches(":open"));
    });
    // Up changes every colour, a grey as well. The chooser is on the screen before it hears keys.
    await vi.waitFor(async () => {
      execFileSync("xdotool", ["key", "Up"]);
      expect(await page(({ until }) => until(() => document.title === "input", 0, 500))).toBe(true);
    });
    execFileSync("xdotool", ["key", "Return"]);
    await vi.waitFor(async () => expect(await page(() => document.title)).toBe("change"));
  }],
])("after %s, the next key is for the element, or for the text that is being typed", async (_, use) => {
  const { input } = run.window;
  await pressQuickly(page);
  const select = (type: string) => page(({ select, objects }, type) => select(objects().find((object) => object.type === type)!), type);
  await select("rect");
  const before = await page(({ pageText }) => pageText());
  await use();
  await page(({ until, pageText }, before) => until(() => pageText() !== before), before);
  await input.key("KeyZ", ["control"]);
  await page(({ until, find, pageText }, before) => until(() => pageText() === before && !find("wenu-blend-controls")), before);

  // Its controls are others, and lie nearly where the first ones did.
  await select("textbox");
  await page(({ canvas }) => (canvas().getActiveObject() as model.Textbox).enterEditing());
  await use();
  await input.key("End");
  await input.key("KeyQ");
  await vi.waitFor(async () => expect(await page(({ canvas }) => (canvas().getActiveObject() as model.Textbox).text)).toMatch(/^Ana.*q$/));
  await page(({ undoTo }, before) => undoTo(before), before);
});

test("a text goes on being typed after the export sheet, and while its row is used, until that hides it", async () => {
  const before = await page(({ pageText }) => pageText());
  const text = () => page(({ texts, canvas }) => {
    const object = (texts()[0] ?? canvas().getActiveObject()) as model.Textbox;
    return [object.text, object.isEditing, object.visible];
  });
  await page(async ({ openTool, pressTool, find }) => {
    if (openTool() !== "Layers") await pressTool("Layers", () => find("wenu-layers li"));
  });
  await run.click('wenu-layers .pick[title="Ana"]');
  await vi.waitFor(() => page(({ canvas }) => (canvas().getActiveObject() as model.Textbox).enterEditing()));
  await run.click("wenu-export-menu > button");
  await page(({ until }) => until(() => document.activeElement!.closest("wenu-export-menu")));
  await run.window.input.key("Escape");
  await page(({ until, find }) => until(() => !find("wenu-export-menu [role=dialog]")));
  await run.click('wenu-layers .selected [title="Send backward"]');
  await run.window.input.key("End");
  await run.window.input.text("b");
  await vi.waitFor(async () => expect(await text()).toEqual(["Anab", true, true]));
  await run.click('wenu-layers .selected [title="Hide"]');
  await vi.waitFor(async () => expect(await text()).toEqual(["Anab", false, false]));
  await page(({ undoTo }, before) => undoTo(before), before);
});

test("Enter held down on a button presses it once", async () => {
  const before = await page(({ count, need }) => {
    Object.assign(globalThis, { repeats: 0 });
    addEventListener("keydown", ({ repeat }) => (globalThis as unknown as { repeats: number }).repeats += Number(repeat));
    need('header [title="Add a rectangle"]').focus();
    return count();
  });
  execFileSync("xdotool", ["keydown", "Return"]);
  await page(({ until }) => until(() => (globalThis as unknown as { repeats: number }).repeats > 5));
  execFileSync("xdotool", ["keyup", "Return"]);
  expect(await page(({ until, count }, before) => until(() => count() > before).then(count), before)).toBe(before + 1);
  await page(({ need, undo }) => {
    need("button:focus").blur();
    return undo();
  });
});

/** What has the keyboard after a key. */
const focusAfter = async (key: string) => {
  await run.window.input.key(key);
  return page(({ atRest, tidy }) => atRest(() => document.activeElement!.ariaLabel ?? tidy(document.activeElement!.textContent)));
};

test("from a button that greys out when it is pressed by a key, Tab goes on to the next control, and picks no element", async () => {
  await run.window.input.key("Escape");
  await page(({ until, find }) => until(() => find("wenu-inspector .clear")).then((button) => button!.focus()));
  await focusAfter("Enter");
  expect(await focusAfter("Tab")).toBe("+ Background image");
  await run.window.input.key("KeyZ", ["control"]);
});

test("a layer is brought forward step by step by the same key", async () => {
  await page(async ({ openTool, pressTool, find, need }) => {
    if (openTool() !== "Layers") await pressTool("Layers", () => find("wenu-layers li"));
    need('wenu-layers li:last-child [title="Bring forward"]').focus();
  });
  expect([await focusAfter("Enter"), await focusAfter("Enter"), await focusAfter("Tab")]).toEqual(["Bring forward", "◇shape", "Send backward"]);
});

test("keys pressed in a list, a menu or a dialog leave the selected element alone, and the library keeps its own", async () => {
  const key = (name: string) => run.window.input.key(name);
  await run.click('.zoom button[title^="Show the whole"]');
  await press(await middleOf("a"));
  // Selecting a shape opens them: a tool that is pressed before would give way to them.
  await page(({ until, find }) => until(() => find("wenu-shapes")));
  const state = () => page(({ canvas, count }) => [count(), canvas().getActiveObject()!.left]);
  const before = await state();

  await run.click("wenu-blend-controls input.value");
  // Past the slider. The first arrow opens the list, the second goes through it.
  for (const name of ["Tab", "Tab", "ArrowDown", "ArrowDown", "Enter"]) await key(name);
  await page(({ pressTool, find }) => pressTool("Designs", () => find("wenu-designs .more")));
  await run.click("wenu-designs .more");
  await page(({ until, find }) => until(() => find("[role=menu]")));
  for (const name of ["Delete", "ArrowDown", "ArrowDown"]) await key(name);
  expect(await page(() => document.activeElement!.textContent)).toBe("Duplicate");
  await key("Escape");
  await run.click("wenu-export-menu > button");
  await page(({ until, find }) => until(() => find("wenu-export-menu [role=dialog]")));
  for (const name of ["ArrowRight", "Delete"]) await key(name);
  expect(await state()).toEqual(before);
  expect(await page(({ canvas }) => canvas().getActiveObject()!.globalCompositeOperation)).not.toBe("source-over");

  run.app.seams.forcedUnsavedChoice = "discard";
  await key("Escape");
  await run.click("header .back");
  await page(({ until, find }) => until(() => find("wenu-library .grid li")));
  await page(() => addEventListener("keydown", ({ defaultPrevented }) => (document.title = `prevented: ${defaultPrevented}`), { once: true }));
  await key("ArrowDown");
  await vi.waitFor(async () => expect(await page(() => document.title)).toBe("prevented: false"));
});

test("a dialog keeps pointer and Tab, and closes by a press beside it alone", async () => {
  await run.window.reload();
  await run.click('wenu-library .create');
  await page(({ until, find }) => until(() => find("wenu-new-design [role=dialog]")));
  const focused = () => page(() => Boolean(document.activeElement?.closest("wenu-new-design")) || document.activeElement === document.body);
  for (let press = 0; press < 15; press += 1) {
    await run.window.input.key("Tab");
    expect(await focused()).toBe(true);
  }
  for (let press = 0; press < 3; press += 1) await run.window.input.key("Escape");
  expect(await page(({ find }) => Boolean(find("wenu-new-design dialog[open]")))).toBe(true);
  await press({ x: 20, y: 300 });
  await vi.waitFor(async () => expect(await page(({ find }) => find("wenu-new-design"))).toBeNull());
});

test("when an element starts is typed, and a press on the track for how long it lasts leaves that", async () => {
  const pages = [{ page_num: 1, effect: "effect1", elements: [label("Ana")], background: "#ffffff" }];
  const film = await openNew(run, "Film", [], { video: true, pages });
  await film.page(({ texts, select }) => select(texts()[0]!));
  await run.click("[data-section=motion]");
  await run.click(".custom-timing");
  await run.click("wenu-motion input.value");
  await run.window.input.key("KeyA", ["control"]);
  await run.window.input.text("1.5");
  await run.click(".timing-duration");
  await vi.waitFor(async () => expect(await film.page(({ texts }) => texts()[0]!.zunAnimationOption?.duration)).toBeGreaterThan(1));
  expect(await film.page(({ texts }) => texts()[0]!.zunAnimationOption?.startTime)).toBe(1.5);
});

test("a text whose last letters come too late for its page is said to be cut short", async () => {
  const elements = ["typewriter", "rise"].map((zunAnimationType) => ({ ...label(zunAnimationType), zunAnimationType, zunAnimationOption: { startTime: 1, duration: 1.5, easing: "none" } }));
  const film = await openNew(run, "Letters", [], { video: true, pages: [{ page_num: 1, effect: "effect1", elements, background: "#ffffff" }] });
  const isCut = (text: number) => film.page(async ({ texts, select, find }, text) => {
    await select(texts()[text]!);
    return Boolean(find("wenu-motion .note"));
  }, text);
  expect([await isCut(0), await isCut(1)]).toEqual([true, false]);
});
