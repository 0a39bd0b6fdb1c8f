import { execFileSync } from "node:child_process";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { mouse, placeOf } from "../src/page-driver/mouse";
import type { InPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { onBoard } from "./board";
import { label, shape } from "./designs";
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
const { chosen, drag, middleOf, press } = onBoard(() => run);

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

test("a double click beside an open colour chooser closes it and selects what it hits", async () => {
  const { input } = run.window;
  await press(await middleOf("a"));
  await run.click(".fill-colour .hex");
  // The chooser keeps the first press to itself.
  const at = await middleOf("b");
  for (const type of ["down", "up"] as const) await input.mouse({ type, ...at, clickCount: 2 });
  await vi.waitFor(async () => expect(await chosen()).toEqual(["b"]));
});

test("a shape that is clicked twice stays selected, though a panel opens for it and moves the page", async () => {
  const { input } = run.window;
  await input.key("Escape");
  await page(({ find }) => find(".shut")?.click());
  await page(({ find, until }) => until(() => !find(".shut")));
  const at = await middleOf("b");
  await press(at);
  await page(({ find, until }) => until(() => find(".shut"), 100));
  for (const type of ["down", "up"] as const) await input.mouse({ type, ...at, clickCount: 2 });
  expect(await chosen()).toEqual(["b"]);
});

test("a double click takes away one stroke, not the next one as well", async () => {
  const before = await page(({ pageText }) => pageText());
  await press(await middleOf("a"));
  for (const button of [".fx-stroke", ".stroke-add", ".stroke-add"]) await run.click(button);
  await run.click(".stroke-remove", 2);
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
  await page(({ showTool, find }) => showTool("Layers", () => find("wenu-layers li")));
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

test("after the page was seen whole, a button zooms to its middle, wherever somebody was before", async () => {
  const zoomIn = async () => {
    await run.click('.zoom button[title^="Zoom in"]');
    return page(({ need, atRest }) => atRest(() => need("wenu-canvas .stage").scrollTop));
  };
  const middle = await zoomIn();
  expect(middle).toBeGreaterThan(20);
  await page(({ need }) => need("wenu-canvas .stage").scrollTo(0, 0));
  await run.click('.zoom button[title^="Show the whole"]');
  expect(await zoomIn()).toBe(middle);
  await run.click('.zoom button[title^="Show the whole"]');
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
  await run.click('.zoom button[title^="Show the whole"]');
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

test.each([
  ["a drag", "left", 0],
  ["a dot that is pulled", "rx", -60],
] as const)("Escape gives up %s", async (_, moved, fromMiddle) => {
  ({ page } = await openNew(run, "Held", [[{ ...shape("it", 120), width: 200, height: 200, rx: 40, ry: 40 }]]));
  await page(({ selectById, until, find }) => selectById("it").then(() => until(() => find("wenu-shapes"))));
  const state = () => page(({ byId, headerButton }, moved) => [byId("it")?.get(moved), headerButton("Undo")!.disabled], moved);
  const before = await state();
  const at = await placeOf({ scene: page }, "it", fromMiddle, fromMiddle);
  const on = { x: at.x + 20, y: at.y + 20 };
  await mouse({ win: run.window, scene: page }, [at, on, on], "left", async () => {
    expect(await state()).not.toEqual(before);
    await run.window.input.key("Escape");
    await vi.waitFor(async () => expect(await state()).toEqual(before));
  });
  expect(await state()).toEqual(before);
});
