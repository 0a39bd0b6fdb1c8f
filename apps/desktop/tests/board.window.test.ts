import { execFileSync } from "node:child_process";
import type { model } from "@wenucraft/canvas-engine";
import type { ElementRecord } from "@wenucraft/design-format";
import { afterAll, beforeAll, describe, expect, test, vi } from "vitest";
import { placeOf } from "../src/page-driver/mouse";
import type { InPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { label, PIXEL } from "./designs";
import { openNew, pressQuickly } from "./editor";

const shape = (id: string, left: number): ElementRecord => ({ type: "rect", id, left, top: 300, width: 100, height: 100, fill: "#cc3300", zunElementType: "shape" });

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

/** Where an element's middle, or a control's, stands in the window. */
const middleOf = (id: string) => placeOf({ scene: page }, id);

async function drag(from: { x: number; y: number }, by: { x: number; y: number }, button: "left" | "right" = "left"): Promise<void> {
  const to = { x: from.x + by.x, y: from.y + by.y };
  await run.window.input.mouse({ type: "move", ...from });
  await run.window.input.mouse({ type: "down", ...from, button });
  await run.window.input.mouse({ type: "move", ...to });
  await run.window.input.mouse({ type: "up", ...to, button });
}
const press = (at: { x: number; y: number }, button: "left" | "right" = "left") => drag(at, { x: 0, y: 0 }, button);

const chosen = () => page(({ canvas, idOf }) => canvas().getActiveObjects().map(idOf));

test("a right click is for what was clicked, and the menu offers only what the editor can do", async () => {
  run.app.seams.forcedContextChoice = [null, null, "delete"];
  await press(await middleOf("a"));
  await press(await middleOf("b"), "right");
  await vi.waitFor(async () => expect(await chosen()).toEqual(["b"]));
  await press(await page(({ need, atRest }) => atRest(() => ({ x: need("wenu-canvas .stage").getBoundingClientRect().left + 10, y: 400 }))), "right");
  await vi.waitFor(() => expect(run.app.seams.contextMenuStates).toMatchObject([
    { hasSelection: true, canPaste: false, canPasteStyle: false },
    { hasSelection: false },
  ]));
  await press(await middleOf("b"), "right");
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(2));
  await page(({ shortcut, until, count }) => (shortcut("KeyZ"), until(() => count() === 3)));
});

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

test("zooming keeps the point under the pointer, and the space bar drags the board but nothing on it", async () => {
  const before = await middleOf("b");
  await run.window.input.wheel({ ...before, deltaY: -800, modifiers: ["control"] });
  await vi.waitFor(async () => expect(await page(({ find }) => find(".zoom .count")!.textContent)).toBe("332%"));
  const after = await middleOf("b");
  expect(Math.hypot(after.x - before.x, after.y - before.y)).toBeLessThan(2);

  const space = (type: string) => page((_tools, name) => void document.body.dispatchEvent(new KeyboardEvent(name, { code: "Space", bubbles: true })), type);
  await space("keydown");
  await drag(after, { x: -40, y: -30 });
  await space("keyup");
  const panned = await middleOf("b");
  expect([panned.x - after.x, panned.y - after.y].map(Math.round)).toEqual([-40, -30]);
  expect(await chosen()).toEqual([]);
  await run.click('.zoom button[title^="Show the whole"]');
  await vi.waitFor(async () => expect(await page(({ canvas }) => canvas().getZoom())).toBe(1));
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

test("an element's first colour can be had again after others of the page were tried", async () => {
  const before = await page(({ pageText }) => pageText());
  await page(({ texts, select }) => select(texts()[0]!));
  for (const colour of ["#cc3300", "#ffffff", "#222222"]) {
    await run.click(`.fill-colour .chip[title="${colour}"]`);
    await vi.waitFor(async () => expect(await page(({ texts }) => texts()[0]!.fill)).toBe(colour));
  }
  await page(({ undoTo }, before) => undoTo(before), before);
});

test("a double click beside an open colour chooser closes it and selects what it hits", async () => {
  const { input } = run.window;
  await press(await middleOf("a"));
  await run.click(".fill-colour .hex");
  // The chooser keeps the first press to itself.
  const at = await middleOf("b");
  for (const type of ["down", "up"] as const) await input.mouse({ type, ...at, clickCount: 2 });
  await vi.waitFor(async () => expect(await chosen()).toEqual(["b"]));
});

test("a double click takes away one stroke, not the next one as well", async () => {
  const before = await page(({ pageText }) => pageText());
  await press(await middleOf("a"));
  for (const button of [".fx-stroke", ".stroke-add", ".stroke-add"]) await run.click(button);
  await run.click(".stroke-remove", 2);
  expect(await page(({ undoTo }, before) => undoTo(before), before)).toBe(4);
});

test.each(["stroke", "shadow"])("a second %s can be taken away while the first is off", async (kind) => {
  const before = await page(({ pageText }) => pageText());
  await press(await middleOf("a"));
  for (const button of [`.fx-${kind}`, `.${kind}-add`, `.fx-${kind}`, `.${kind}-remove`]) await run.click(button);
  expect(await page(({ undoTo }, before) => undoTo(before), before)).toBe(4);
});

test("a double click takes away one guide, and whoever presses on takes away the next", async () => {
  const { input } = run.window;
  await input.key("Escape");
  for (const position of ["101", "102", "103"]) {
    await run.click(".guide-pos");
    await input.key("KeyA", ["control"]);
    await input.text(position);
    await run.click(".guide-add-btn");
  }
  const at = await page(({ need, atRest }) => atRest(() => {
    const { left, top, width, height } = need(".guide-chip button").getBoundingClientRect();
    return { x: left + width / 2, y: top + height / 2 };
  }));
  for (const [clickCount, left] of [[1, 2], [2, 2], [3, 1]] as const) {
    await input.mouse({ type: "down", ...at, clickCount });
    await input.mouse({ type: "up", ...at, clickCount });
    await vi.waitFor(async () => expect(await page(({ all }) => all(".guide-chip").length)).toBe(left));
  }
  await run.click(".guides-clear");
});

test("of quick presses on an eye, all count but a double click's second one", async () => {
  const before = await page(async ({ showTool, find, pageText }) => {
    await showTool("Layers", () => find("wenu-layers li"));
    return pageText();
  });
  await pressQuickly(page);
  for (const [times, visible] of [[2, false], [4, false], [5, true]] as const) {
    await run.click('wenu-layers [data-id="a"] .visibility', times);
    expect([times, await page(({ byId }) => byId("a")!.visible)]).toEqual([times, visible]);
    await page(({ undoTo }, before) => undoTo(before), before);
  }
});

test("a press on a button counts though its icon changes meanwhile", async () => {
  const { input } = run.window;
  const eye = await page(({ need, atRest }) => atRest(() => {
    const { left, top, width, height } = need('wenu-layers [data-id="a"] .visibility').getBoundingClientRect();
    return { x: left + width / 2, y: top + height / 2, clickCount: 1 };
  }));
  const toggle = () => page(async ({ need, until }) => {
    const eye = need('wenu-layers [data-id="a"] .visibility');
    const before = eye.ariaPressed;
    eye.click();
    await until(() => eye.ariaPressed !== before);
  });
  // A hidden layer's icon is crossed out, right where it is pressed.
  await toggle();
  await input.mouse({ type: "down", ...eye });
  await toggle();
  await input.mouse({ type: "up", ...eye });
  expect(await page(({ byId }) => byId("a")!.visible)).toBe(false);
  await page(({ undo }) => undo());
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

test("a design shows once its fonts are there; left before that, it opens whole the next time", async () => {
  const openBoard = () => page(async ({ until, all }) => {
    const card = () => all("wenu-library .grid li").find((item) => item.textContent!.includes("Board"))?.querySelector<HTMLElement>(".card");
    (await until(card))!.click();
  });
  await page(() => {
    const loading = new Promise<void>((done) => addEventListener("fonts-loaded", () => done(), { once: true }));
    Object.defineProperty(document.fonts, "ready", { configurable: true, value: loading });
  });
  await openBoard();
  expect(await page(({ until, count }) => until(() => count() > 0, 0, 1000))).toBe(false);
  await run.click("header .back");
  await page(async ({ until, find }) => {
    await until(() => find("wenu-library"));
    Reflect.deleteProperty(document.fonts, "ready");
    dispatchEvent(new Event("fonts-loaded"));
  });
  await openBoard();
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(3), 10_000);
  await run.click("header .back");
});

test("a dialog keeps pointer and Tab, and closes by a press beside it alone", async () => {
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

describe("undo and redo", () => {
  const fill = () => page(({ canvas }) => canvas().getObjects()[0]!.fill);
  const fills = () => page(({ objects }) => objects().map(({ fill }) => fill));
  /** Through the X server, as a keyboard does it: the layout decides which key is which letter. */
  const press = (keys: string, layout: string) => {
    execFileSync("setxkbmap", [layout]);
    execFileSync("xdotool", ["key", "--clearmodifiers", keys]);
  };
  beforeAll(async () => {
    ({ page } = await openNew(run, "Colours", [[shape("a", 50), label("Ana"), { ...shape("veil", 300), fill: "rgba(0, 51, 204, 0.5)" }]]));
  });
  afterAll(() => void execFileSync("setxkbmap", ["us"]));

  test.each(["us", "de"])("are the editor's once a typed colour is finished (%s keyboard)", async (layout) => {
    await page(({ canvas, select }) => select(canvas().getObjects()[0]!));
    await run.click("wenu-color-field input[type=text]");
    // The second time, it stands there already.
    for (let time = 0; time < 2; time += 1) {
      await run.window.input.key("KeyA", ["control"]);
      await run.window.input.text("#00cc33");
      await run.window.input.key("Enter");
    }
    await vi.waitFor(async () => expect(await fill()).toBe("#00cc33"));
    press("ctrl+z", layout);
    await vi.waitFor(async () => expect(await fill()).toBe("#cc3300"));
    press("ctrl+shift+z", layout);
    await vi.waitFor(async () => expect(await fill()).toBe("#00cc33"));
    press("ctrl+z", layout);
    await vi.waitFor(async () => expect(await fill()).toBe("#cc3300"));
  });

  test("take back what is typed with its looks, and the looks themselves, while the text stays open", async () => {
    const text = () => page(({ texts }) => [texts()[0]!.text, JSON.stringify(texts()[0]!.styles).includes("bold")]);
    await page(async ({ texts, select }) => {
      await select(texts()[0]!);
      texts()[0]!.enterEditing();
    });
    await run.window.input.key("End");
    await run.window.input.text("bel");
    await run.window.input.key("ArrowLeft", ["shift"]);
    await run.click('wenu-text-style [title="Bold"]');
    await vi.waitFor(async () => expect(await text()).toEqual(["Anabel", true]));
    // A letter that was deleted comes back as it looked.
    await run.window.input.key("Backspace");
    await vi.waitFor(async () => expect(await text()).toEqual(["Anabe", false]));
    for (const bold of [true, false]) {
      await run.window.input.key("KeyZ", ["control"]);
      await vi.waitFor(async () => expect(await text()).toEqual(["Anabel", bold]));
    }
    await run.window.input.key("End");
    await run.window.input.text("le");
    await vi.waitFor(async () => expect(await text()).toEqual(["Anabelle", false]));
    for (const left of ["Anabel", "Ana"]) {
      await run.window.input.key("KeyZ", ["control"]);
      await vi.waitFor(async () => expect(await text()).toEqual([left, false]));
    }
    for (const back of ["Anabel", "Anabelle"]) {
      await run.window.input.key("KeyZ", ["control", "shift"]);
      await vi.waitFor(async () => expect(await text()).toEqual([back, false]));
    }
    await run.window.input.text("!");
    await vi.waitFor(async () => expect(await text()).toEqual(["Anabelle!", false]));
    await run.window.input.key("Escape");
  });

  test("take back what is typed beside the board with its looks, though it was saved, and it goes on there", async () => {
    const text = () => page(({ texts }) => [texts()[0]!.text, JSON.stringify(texts()[0]!.styles).includes("bold")]);
    const before = await page(({ texts }) => texts()[0]!.text);
    await page(async ({ texts, select }) => {
      await select(texts()[0]!);
      texts()[0]!.enterEditing();
    });
    const key = (name: string, ...modifiers: ("control" | "shift")[]) => run.window.input.key(name, modifiers);
    await key("End");
    await key("ArrowLeft", "shift");
    await run.click('wenu-text-style [title="Bold"]');
    await page(({ texts, select }) => select(texts()[0]!));
    await run.click("textarea.text-content");
    await key("End");
    await key("Backspace");
    await run.window.input.text("ch");
    await vi.waitFor(async () => expect(await text()).toEqual([`${before.slice(0, -1)}ch`, false]));
    await key("KeyS", "control");
    for (const [left, isBold] of [[before.slice(0, -1), false], [before, true], [before, false]]) {
      await key("KeyZ", "control");
      await vi.waitFor(async () => expect(await text()).toEqual([left, isBold]));
    }
    await run.window.input.text("!");
    await vi.waitFor(async () => expect(await text()).toEqual([`${before}!`, false]));
    await run.click('header button[title^="Undo"]');
    await vi.waitFor(async () => expect(await text()).toEqual([before, false]));
    await run.window.input.text("?");
    await vi.waitFor(async () => expect(await text()).toEqual([`${before}?`, false]));
    await key("KeyZ", "control");
    await key("Escape");
  });

  test.each([
    ["several elements", ".fill-colour input[type=color]", 3],
    ["a see-through shape", ".svg-colour", 1],
  ])("have nothing to do after a colour chooser was left with Escape, which leaves %s as before", async (_what, selector, count) => {
    const before = await fills();
    await page(({ objects, select }, count) => select(...objects().slice(-count)), count);
    // What the browser tells of its chooser, without the chooser: Escape brings back the swatch's first colour.
    const tell = (colour: string) => page(({ need }, selector, colour) => {
      const swatch = need<HTMLInputElement>(`wenu-inspector ${selector}`);
      const first = swatch.value;
      swatch.value = colour;
      swatch.dispatchEvent(new Event("input"));
      return first;
    }, selector, colour);
    await page(({ need }, selector) => {
      const click = new MouseEvent("click", { cancelable: true });
      click.preventDefault();
      need(`wenu-inspector ${selector}`).dispatchEvent(click);
    }, selector);
    const first = await tell("#00cc33");
    expect((await fills()).slice(-count)).toEqual(Array(count).fill("#00cc33"));
    await tell(first);
    await vi.waitFor(async () => expect(await fills()).toEqual(before));
  });

  test("take back a long entry in one step, and then black, which can be chosen for elements of several colours", async () => {
    const state = () => page(({ objects, texts }) => [texts()[0]!.text, ...objects().map(({ fill }) => fill)]);
    const before = await state();
    await page(({ objects, select }) => select(...objects()));
    expect(await page(({ need }) => need<HTMLInputElement>(".fill-colour .swatch").value)).not.toBe("#000000");
    await run.click(".fill-colour .hex");
    await run.window.input.text("#000000");
    await run.window.input.key("Enter");
    const black = [before[0], ...Array(3).fill("#000000")];
    await vi.waitFor(async () => expect(await state()).toEqual(black));

    await page(({ texts, select }) => select(texts()[0]!));
    await run.click("textarea.text-content");
    for (let letter = 0; letter < 42; letter += 1) await run.window.input.text("a");
    await vi.waitFor(async () => expect((await state())[0]).toBe(before[0] + "a".repeat(42)));
    await run.click('header button[title^="Undo"]');
    await vi.waitFor(async () => expect(await state()).toEqual(black));
    // Where nothing was typed, the keys are the page's.
    await page(({ texts, select }) => select(texts()[0]!));
    await run.click("textarea.text-content");
    await run.window.input.key("KeyZ", ["control"]);
    await vi.waitFor(async () => expect(await state()).toEqual(before));
  });
});

test("the caret stays where one types beside the board, though the text is all capitals", async () => {
  await page(({ texts, select }) => select(texts()[0]!.set({ zunForceText: "force_uppercase" })));
  await run.click("textarea.text-content");
  for (const key of ["Home", "KeyM", "KeyI", "KeyA"]) await run.window.input.key(key);
  await vi.waitFor(async () => expect(await page(({ texts }) => texts()[0]!.text)).toMatch(/^MIAANA/));
  await page(({ undo }) => undo());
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

test("the space bar held for long leaves the board where it is", async () => {
  await page(({ canvas, need }) => {
    const board = need("wenu-canvas .stage");
    for (let step = 0; step < 2; step += 1) board.dispatchEvent(new WheelEvent("wheel", { ctrlKey: true, deltaY: -900, clientX: 300, clientY: 300, bubbles: true, cancelable: true }));
    return canvas().getZoom();
  });
  const scrolled = () => page(({ need }) => need("wenu-canvas .stage").scrollTop);
  await vi.waitFor(async () => {
    await page(({ need }) => need("wenu-canvas .stage").scrollTo(100, 100));
    expect(await scrolled()).toBe(100);
  });
  execFileSync("xdotool", ["keydown", "space"]);
  await new Promise((done) => setTimeout(done, 2000));
  expect([await page(({ find }) => Boolean(find(".stage.hand"))), await scrolled()]).toEqual([true, 100]);
  execFileSync("xdotool", ["keyup", "space"]);
});

test.each<[string, () => Promise<void>]>([
  ["a dialog's button", async () => {
    await run.click(".add-qr");
    await run.click("wenu-qr-dialog .actions button", 2);
  }],
  ["a line of the menu", async () => {
    const { input } = run.window;
    const { x, y } = await middleOf("wall");
    await press({ x, y }, "right");
    await page(({ until }) => until(() => document.activeElement === document.documentElement.lastElementChild));
    for (const clickCount of [1, 2]) for (const type of ["down", "up"] as const) await input.mouse({ type, x: x + 20, y: y + 18, clickCount });
  }],
])("an element doesn't stick to the mouse after a double click over it: %s", async (_, doubleClick) => {
  ({ page } = await openNew(run, "Wall", [[{ ...shape("wall", 0), top: 0, width: 500, height: 700 }]]));
  run.app.seams.forcedContextChoice = null;
  await doubleClick();
  const { x, y } = await middleOf("wall");
  for (const step of [30, 60]) await run.window.input.mouse({ type: "move", x: x + step, y });
  expect(await middleOf("wall")).toEqual({ x, y });
});

test("a press too many on Undo or Redo leaves the keyboard to the field beside the board", async () => {
  ({ page } = await openNew(run, "Names", [[label("Anna")]]));
  await page(({ texts, select }) => select(texts()[0]!));
  await run.click("textarea.text-content");
  await run.window.input.key("End");
  for (const [button, left] of [["Undo", "Ann"], ["Redo", "An"]]) {
    await run.click(`header [title^="${button}"]:disabled wenu-icon`);
    await run.window.input.key("Backspace");
    await vi.waitFor(async () => expect(await page(({ texts }) => texts()[0]?.text)).toBe(left));
  }
});

test("what is typed beside the board is for the text that is selected, though the screens are late to show which one", async () => {
  ({ page } = await openNew(run, "Names", [[label("Anna"), label("Jonas")]]));
  await page(({ texts, select }) => select(texts()[0]!));
  await page(({ until, find }) => until(() => find<HTMLTextAreaElement>("textarea.text-content")?.value === "Anna"));
  // All in one go: nothing is drawn in between.
  expect(await page(({ canvas, texts, need }) => {
    canvas().setActiveObject(texts()[1]!);
    need("textarea.text-content").focus();
    document.execCommand("insertText", false, "y");
    return texts().map(({ text }) => text);
  })).toEqual(["Anna", "Jonasy"]);
});

test.each([
  ["an element", "2", "left", 0],
  ["an element", "3", "left", 0],
  ["a dot", "3", "rx", -60],
] as const)("%s that is dragged follows the mouse until it is let go, though button %s is clicked on the way", async (_, button, moved, fromMiddle) => {
  ({ page } = await openNew(run, "Wall", [[{ ...shape("wall", 120), width: 200, height: 200, rx: 40, ry: 40 }]]));
  Object.assign(run.app.seams, { forcedContextChoice: [null], contextMenuStates: [] });
  await page(async ({ selectById, until, find }) => {
    await selectById("wall");
    // They open beside the board, and move it.
    await until(() => find("wenu-shapes"));
  });
  const state = () => page(({ byId, canvas }, moved) => byId("wall")!.get(moved) * canvas().getZoom(), moved);
  const before = await state();
  const { x, y } = await placeOf({ scene: page }, "wall", fromMiddle, fromMiddle);
  const by = (way: string) => ["mousemove_relative", "--sync", way, way];
  execFileSync("xdotool", ["getactivewindow", "mousemove", "--window", "%1", `${x}`, `${y}`, "mousedown", "1", ...by("20"), "click", button, ...by("20"), "mouseup", "1", ...by("30")]);
  await vi.waitFor(async () => expect(Math.round(((await state()) - before) / 10)).toBe(4));
  expect(run.app.seams.contextMenuStates).toEqual([]);
});

test.each([
  ["an element", () => middleOf("a"), () => page(({ byId }) => byId("a")!.left)],
  ["a panel's edge", () => page(({ need }) => need(".grip").getBoundingClientRect()), () => page(({ atRest, need }) => atRest(() => need("wenu-sidebar .panel").clientWidth))],
])("%s that is let go beside the window stays there, though another button was clicked before", async (_, place, state) => {
  ({ page } = await openNew(run, "Beside", [[shape("a", 50)]]));
  await page(({ showTool }) => showTool("Layers"));
  const before = await state();
  const { x, y } = await place();
  const backTo = (x: number) => ["mousemove", "--window", "%1", `${x}`, `${y + 20}`];
  execFileSync("xdotool", ["getactivewindow", ...backTo(x + 2), "mousedown", "1", "mousemove", "9", "990", "mousemove", "0", "999", "click", "3", "mouseup", "1"]);
  await page(() => addEventListener("mousemove", ({ clientX }) => (document.title = `${clientX}`)));
  execFileSync("xdotool", ["getactivewindow", ...backTo(x + 20), ...backTo(x + 10)]);
  await page(({ until }, x) => until(() => document.title === `${x}`), Math.trunc(x + 10));
  expect(await state()).toBeLessThan(before);
});

test("a double click duplicates an element once, and adds, duplicates and deletes one page", async () => {
  ({ page } = await openNew(run, "Pages", [[shape("a", 50)]]));
  await page(({ selectById }) => selectById("a"));
  await run.click("wenu-inspector .copy", 2);
  for (const [title, ...state] of [["Duplicate this page", "2 / 2", 2], ["Add a blank page", "3 / 3", 0], ["Add a blank page", "4 / 4", 0], ["Delete this page", "3 / 3", 0]]) {
    await run.click(`.pagebar [title="${title}"]`, 2);
    await vi.waitFor(async () => expect(await page(({ pageLabel, count }) => [pageLabel(), count()])).toEqual(state));
  }
});

test("the board goes along with the caret, whether somebody types or moves it by keys, and the window stands still", async () => {
  const text = label("Ana");
  ({ page } = await openNew(run, "Lines", [[text]]));
  const { input } = run.window;
  await input.wheel({ ...(await middleOf(`${text.id}`)), deltaY: -800, modifiers: ["control"] });
  await page(async ({ canvas, texts, select, until }) => {
    await until(() => canvas().getZoom() > 3);
    await select(texts()[0]!);
    texts()[0]!.enterEditing();
  });
  const sees = (line: "first" | "last") => vi.waitFor(async () => {
    const toEnd = await page(({ texts }) => texts()[0]!.height / 2 - 5);
    const { y } = await placeOf({ scene: page }, `${text.id}`, 0, line === "last" ? toEnd : -toEnd);
    const [header, board] = await page(({ need }) => [need("header"), need("wenu-canvas .stage")].map((part) => part.getBoundingClientRect().toJSON() as DOMRect));
    expect([header!.top, y > board!.top, y < board!.bottom]).toEqual([0, true, true]);
  });
  for (const key of ["End", ...Array<string>(12).fill("Enter"), "KeyM"]) await input.key(key);
  await sees("last");
  await input.key("Home", ["control"]);
  await sees("first");
  for (let line = 0; line < 12; line += 1) await input.key("ArrowDown");
  await sees("last");
  await input.key("Escape");
});

test("from near, whoever types sees the word that goes on to the next line; huge letters stay where they were moved", async () => {
  const text = label("Saturday at four in the garden");
  ({ page } = await openNew(run, "Near", [[text]]));
  const { input } = run.window;
  await input.wheel({ ...(await middleOf(`${text.id}`)), deltaY: -800, modifiers: ["control"] });
  await page(async ({ canvas, texts, select, until }) => {
    await until(() => canvas().getZoom() > 3);
    const box = texts()[0]!;
    box.set({ width: 1000 }).set({ width: box.getLineWidth(0) + 30 });
    await select(box);
    box.enterEditing();
  });
  const board = () => page(({ need }) => need("wenu-canvas .stage").getBoundingClientRect().toJSON() as DOMRect);
  const startOfLine = async () => (await placeOf({ scene: page }, `${text.id}`, await page(({ texts }) => -texts()[0]!.width / 2))).x;
  await input.key("End");
  await vi.waitFor(async () => expect(await startOfLine()).toBeLessThan((await board()).left));
  await input.text(" mmm");
  await vi.waitFor(async () => expect(await startOfLine()).toBeGreaterThan((await board()).left));

  await input.key("KeyA", ["control"]);
  await input.text("H");
  await page(({ texts, canvas }) => {
    texts()[0]!.set({ fontSize: 300 });
    canvas().renderAll();
  });
  const { top, height } = await board();
  const { y } = await middleOf(`${text.id}`);
  const scrolled = () => page(({ need, atRest }) => atRest(() => need("wenu-canvas .stage").scrollTop));
  await page(({ need }, by) => need("wenu-canvas .stage").scrollBy(0, by), y - top - height / 2);
  const before = await scrolled();
  await input.text("i");
  await page(({ until, texts }) => until(() => texts()[0]!.text === "Hi"));
  expect(await scrolled()).toBe(before);
  await input.key("Escape");
});

test("letters on the board are those of the files, whatever the screens do with theirs", async () => {
  ({ page } = await openNew(run, "Digits", [[label("11:30")]]));
  const [onBoard, inFile] = await page(({ canvas }) => [canvas().lowerCanvasEl, document.createElement("canvas")].map((surface) => {
    const ctx = surface.getContext("2d")!;
    ctx.font = `40px ${getComputedStyle(document.body).fontFamily}`;
    return ctx.measureText("11:30").width;
  }));
  expect(onBoard).toBe(inFile);
});

test("once a graphics driver has restarted, the page and its open text are there again by themselves, and one types on", async () => {
  ({ page } = await openNew(run, "Woken", [[...[0, 80, 160, 240].map((left) => shape(`${left}`, left)), label("Ana")]]));
  await page(async ({ canvas, texts, select }) => {
    const text = texts()[0]!;
    await select(text);
    text.enterEditing();
    canvas().renderAll();
    canvas().lowerCanvasEl.addEventListener("contextlost", () => (document.title = "emptied"));
  });
  // Without the caret, which blinks.
  const drawn = () => page(({ all }) => all<HTMLCanvasElement>("wenu-canvas canvas:not(.upper-canvas)").map((surface) => surface.toDataURL()));
  const before = await drawn();
  const processes = execFileSync("ps", ["-eo", "pid=,args="], { encoding: "utf8", maxBuffer: 1e8 }).split("\n");
  process.kill(parseInt(processes.find((line) => line.includes("--type=gpu-process") && line.includes(run.folder))!), "SIGKILL");
  await page(({ until }) => until(() => document.title === "emptied"));
  await vi.waitFor(async () => expect(await drawn()).toEqual(before));
  await run.window.input.text("b");
  await vi.waitFor(async () => expect(await page(({ canvas }) => (canvas().getActiveObject() as model.Textbox).text)).toContain("b"));
});
