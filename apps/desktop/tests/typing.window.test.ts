import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { placeOf } from "../src/page-driver/mouse";
import type { InPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { onBoard } from "./board";
import { label } from "./designs";
import { openNew } from "./editor";

let run: RunningApp;
let page: InPage;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});
const { middleOf } = onBoard(() => run);

test("the caret stays where one types beside the board, though the text is all capitals", async () => {
  ({ page } = await openNew(run, "Capitals", [[label("Ana")]]));
  await page(({ texts, select }) => select(texts()[0]!.set({ zunForceText: "force_uppercase" })));
  await run.click("textarea.text-content");
  for (const key of ["Home", "KeyM", "KeyI", "KeyA"]) await run.window.input.key(key);
  await vi.waitFor(async () => expect(await page(({ texts }) => texts()[0]!.text)).toMatch(/^MIAANA/));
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

test("who double-clicks a bent text types its words beside the board, where Backspace doesn't delete all of it", async () => {
  const text = label("Ana");
  ({ page } = await openNew(run, "Arch", [[text]]));
  await page(({ texts, select }) => select(texts()[0]!));
  await run.click("wenu-transformation [data-type=arch]");
  const at = await middleOf(`${text.id}`);
  for (const clickCount of [1, 2]) for (const type of ["down", "up"] as const) await run.window.input.mouse({ type, ...at, clickCount });
  for (const key of ["Backspace", "KeyM", "KeyI"]) await run.window.input.key(key);
  await vi.waitFor(async () => expect(await page(({ objects }) => objects().map((object) => (object as { text?: string }).text))).toEqual(["mi"]));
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
