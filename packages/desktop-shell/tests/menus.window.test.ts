/*
 * Drives the application's menu, context menus, popup menus and message boxes of one window by key
 * and mouse, and checks what was chosen. Menu items write their label to a list here, while a
 * listener in the page records the keys that reach it; both are emptied before each test. Most
 * tests open something, wait until it holds the focus, send input and wait until it is gone.
 * Window and page are shared, so changes to the page last into later tests, and the one that loads
 * another page stands at the end.
 */
import { execFileSync } from "node:child_process";
import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";
import type { ShellWindow } from "../src";
import { type TestShell, testShell } from "./shell";

let run: TestShell;
let window: ShellWindow;
const chosen: string[] = [];
const item = (label: string) => ({ label, run: () => chosen.push(label) });

beforeAll(async () => {
  run = await testShell();
  // Send and the separator stand between Print and Move, to be skipped by the arrows. Help has no
  // submenu and is chosen directly.
  run.shell.setApplicationMenu([
    { label: "File", submenu: [{ ...item("Print"), accelerator: "CmdOrCtrl+P" }, { ...item("Send"), enabled: false }, { type: "separator" }, item("Move")] },
    { label: "Edit", submenu: [{ type: "role", role: "copy" }, { type: "role", role: "paste" }] },
    item("Help"),
  ]);
  // Without a margin the field fills the top 40 pixels and the paragraph lies below, so the fixed
  // points 20, 20 and 100, 200 hit one each.
  window = await run.open(`<style>body { margin: 0 } input { height: 40px }</style><input value="Ana"><p style="height: 300px">`);
  // A menu closes when its window loses the focus, as a new one does until it stands in front.
  await vi.waitFor(async () => expect(await window.evaluate("document.hasFocus()")).toBe(true));
  // Listens in the capture phase at the window, so it hears a key before listeners further down.
  // The list is a global of this document and is lost when another one is loaded.
  await window.evaluate(`void (keys = [], addEventListener("keydown", (event) => keys.push(event.key), true))`);
});
afterAll(() => run.end());
beforeEach(async () => {
  // Emptied in place, because the menu's items hold on to this same array.
  chosen.splice(0);
  await window.evaluate("void keys.splice(0)");
});

/** While something is shown over the page, it has the focus. */
const shows = (on: boolean) =>
  vi.waitFor(async () => expect(await window.evaluate(`document.activeElement.style.display === "contents"`)).toBe(on), 2000);
const press = async (...codes: string[]) => {
  for (const code of codes) await window.input.key(code);
};
/**
 * The pointer moves there first, as a real one would, so that what lies under it is entered before
 * the button goes down.
 */
const click = async (x: number, y: number, button: "left" | "right" = "left") => {
  await window.input.mouse({ type: "move", x, y });
  await window.input.mouse({ type: "down", x, y, button });
  await window.input.mouse({ type: "up", x, y, button });
};

// In the first row one step down from Print lands on Move. In the last, Enter opens the submenu of
// File, one Escape leaves it and the second closes the menu.
test.each([
  ["the first item, past a disabled one", ["F10"], ["ArrowRight", "ArrowDown", "Enter"], ["Move"]],
  ["by its first letter", ["AltLeft"], ["KeyH", "Enter"], ["Help"]],
  ["back from a submenu, then nothing", ["F10"], ["Enter", "Escape", "Escape"], []],
])("the application's menu is used by keyboard: %s", async (_, open, keys, result) => {
  await press(...open);
  await shows(true);
  await press(...keys);
  await shows(false);
  expect(chosen).toEqual(result);
  // The page hears the key that opened the menu, F10 or Alt, and none of those pressed while it
  // was open.
  expect(await window.evaluate("keys")).toEqual([open[0]!.replace("Left", "")]);
});

/** A key goes on being held down. */
const hold = (key: string) => window.evaluate(`void document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "${key}", repeat: true, bubbles: true }))`);

// Print is the first item of the submenu, so a repeated Enter that counted would show up in the
// list.
test("the Enter that opened a submenu chooses nothing in it, however long it is held", async () => {
  await press("F10");
  await shows(true);
  await press("Enter");
  await hold("Enter");
  await press("Escape", "Escape");
  await shows(false);
  expect(chosen).toEqual([]);
});

test("an item's keys work without the menu, and no browser's do", async () => {
  // These keys go through the desktop to the window in front, not through the window's own input,
  // so the browser gets the chance to act on them. Hence the window is raised first; it needs
  // wmctrl, xdotool and an X display.
  execFileSync("wmctrl", ["-x", "-a", "shelltest"]);
  // Each would open a window, leave the page or change its size.
  const keys = "ctrl+n ctrl+t ctrl+shift+n ctrl+w ctrl+p ctrl+s ctrl+h ctrl+j ctrl+u ctrl+r F1 F5 F7 F12 alt+Left alt+f ctrl+plus ctrl+shift+Delete shift+Escape".split(" ");
  execFileSync("xdotool", ["key", "--delay", "30", ...keys]);
  // Ctrl+P is the one combination here that belongs to an item, and it must run exactly once.
  await vi.waitFor(() => expect(chosen).toEqual(["Print"]), 2000);
  // Ctrl+N got through to the page, the zoom is unchanged and no page was added to the history.
  expect(await window.evaluate("[keys.includes('n'), devicePixelRatio, history.length]")).toEqual([true, 1, 1]);
  expect(execFileSync("wmctrl", ["-l"], { encoding: "utf8" }).trim().split("\n")).toHaveLength(1);
});

test("Alt held while the mouse moves, as to move the window, opens no menu", async () => {
  const alt = (type: string) => `dispatchEvent(new KeyboardEvent("${type}", { key: "Alt" }));`;
  // Nothing is shown beforehand, so the check below would pass at once. The 300 milliseconds give
  // a menu that opens late the time to appear.
  await window.evaluate(`${alt("keydown")} dispatchEvent(new PointerEvent("pointermove")); ${alt("keyup")} new Promise((done) => setTimeout(done, 300))`);
  await shows(false);
});

test("a right click opens the menu, of texts in a text field, unless the page has its own", async () => {
  await run.shell.clipboard.writeText("Mia");
  await click(20, 20, "right");
  await shows(true);
  await press("ArrowDown", "Enter");
  // The pasted text may land anywhere in "Ana", so only its presence is checked.
  await vi.waitFor(async () => expect(await window.evaluate("document.querySelector('input').value")).toContain("Mia"), 2000);

  await click(100, 200, "right");
  await shows(true);
  // The menu opens at 100, 200, and 65 pixels further down lies Help, its third entry.
  await click(110, 265);
  await vi.waitFor(() => expect(chosen).toEqual(["Help"]));

  // The listener stays on the paragraph, so later right clicks there open no menu either.
  await window.evaluate(`void document.querySelector("p").addEventListener("contextmenu", (event) => event.preventDefault())`);
  await click(100, 200, "right");
  await new Promise((done) => setTimeout(done, 300));
  await shows(false);
});

test("a hand that shakes at a right click chooses nothing, though the menu has no room beside the pointer", async () => {
  // Only 20 pixels remain below the pointer, too few for the menu to open downwards.
  const y = (await window.evaluate<number>("innerHeight")) - 20;
  await window.input.mouse({ type: "move", x: 100, y });
  await window.input.mouse({ type: "down", x: 100, y, button: "right" });
  await shows(true);
  // The menu is open before the button is released. Releasing it 7 pixels to the right and 3 down
  // must not count as a click on the item that may lie there.
  await window.input.mouse({ type: "up", x: 107, y: y + 3, button: "right" });
  await press("Escape");
  await shows(false);
  expect(chosen).toEqual([]);
});

test("a menu answers what was clicked, and nothing for a click beside it", async () => {
  const menu = [{ label: "Copy", id: "copy" }, { label: "Align", submenu: [{ label: "Top", id: "top" }] }];
  const answer = window.popupMenu(menu, { x: 100, y: 100 });
  await shows(true);
  // Resting on Align, the second row, opens its submenu to the right, where the click at 300, 145
  // meets Top.
  await window.input.mouse({ type: "move", x: 120, y: 145 });
  await click(300, 145);
  expect(await answer).toBe("top");

  const dismissed = window.popupMenu(menu, { x: 100, y: 100 });
  await shows(true);
  await click(600, 500);
  expect(await dismissed).toBeNull();

  // Two menus are asked for at once: a single Escape must settle both, so that neither caller
  // waits for ever.
  const twice = [window.popupMenu(menu), window.popupMenu(menu)];
  await shows(true);
  await press("Escape");
  await shows(false);
  expect(await Promise.all(twice)).toEqual([null, null]);
});

// The buttons count from 0: Save, Don't save, Cancel. No default is named, so Enter answers 0 and
// Escape the last, 2.
test.each([
  ["Enter takes the default", ["Enter"], 0],
  ["Escape cancels", ["Escape"], 2],
  ["the arrows reach the others", ["ArrowLeft", "Enter"], 2],
  ["and so does Tab", ["Tab", "Enter"], 1],
])("a message box is answered by keyboard: %s", async (_, keys, result) => {
  const answer = window.messageBox({ message: "Save?", buttons: ["Save", "Don't save", "Cancel"] });
  await shows(true);
  await press(...keys);
  expect(await answer).toBe(result);
  // Unlike with the menu, no key at all reaches the page, since the box was opened by a call.
  expect(await window.evaluate("keys")).toEqual([]);
});

test("a click answers a message box once there was time to read it, a key at once", async () => {
  const ask = () => window.messageBox({ message: "Save?", buttons: ["Save", "Cancel"] });
  const answer = ask();
  await shows(true);
  let y = 300;
  // Clicks walk down in steps of 8 from 308 to 404, then start again at 300, until one meets a
  // button of a box that has been open long enough.
  do await click(530, (y = y > 400 ? 300 : y + 8));
  while (await window.evaluate(`document.activeElement.style.display === "contents"`));
  expect(await answer).toBe(0);

  // However slow the computer is, the next one has only just opened.
  await window.evaluate("void (performance.now = () => Infinity)");
  const second = ask();
  await shows(true);
  // The height that closed the first box, so this click meets the same button and only the age of
  // the box can hold it back.
  await click(530, y);
  // Nor is a key that was held down before.
  await hold("Escape");
  await press("Enter");
  // The held Escape would have answered 1, for Cancel.
  expect(await second).toBe(0);
});

test("a question that nobody can answer any more rejects", async () => {
  const answer = window.messageBox({ message: "Save?", buttons: ["Save", "Cancel"] });
  await shows(true);
  // The expectation is attached before the page changes, or the rejection could arrive with nobody
  // handling it.
  const rejected = expect(answer).rejects.toThrow();
  // The new document has no list of keys, so the emptying before each test would fail for one
  // placed after this.
  await window.loadHtml("<p>Another page");
  await rejected;
});
