import { execFileSync } from "node:child_process";
import { resolve } from "node:path";
import { afterAll, beforeAll, describe, expect, test, vi } from "vitest";
import type { InPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { label, shape } from "./designs";
import { openNew } from "./editor";

let run: RunningApp;
let page: InPage;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
  ({ page } = await openNew(run, "Colours", [[shape("a", 50), label("Ana"), { ...shape("veil", 300), fill: "rgba(0, 51, 204, 0.5)" }]]));
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

describe("undo and redo", () => {
  const fill = () => page(({ canvas }) => canvas().getObjects()[0]!.fill);
  const fills = () => page(({ objects }) => objects().map(({ fill }) => fill));
  /** Through the X server, as a keyboard does it: the layout decides which key is which letter. */
  const press = (keys: string, layout: string) => {
    execFileSync("setxkbmap", [layout]);
    execFileSync("xdotool", ["key", "--clearmodifiers", keys]);
  };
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

  test("are a field's own while it is typed into, also after words were chosen past its edge", async () => {
    const { input } = run.window;
    const field = "wenu-color-field input[type=text]";
    await page(({ canvas, select }) => select(canvas().getObjects()[0]!));
    await run.click(field);
    for (const [typed, end] of [["#00cc33", "Enter"], ["#12", "End"]] as const) {
      await input.key("KeyA", ["control"]);
      await input.text(typed);
      await input.key(end);
    }
    const { x, y } = await page(({ need }, field) => need(field).getBoundingClientRect().toJSON() as DOMRect, field);
    await input.mouse({ type: "down", x: x + 20, y: y + 10 });
    await input.mouse({ type: "move", x: x - 9, y: y + 10 });
    await input.mouse({ type: "up", x: x - 9, y: y + 10 });
    await input.key("KeyZ", ["control"]);
    await vi.waitFor(async () => expect(await page(({ need }, field) => need<HTMLInputElement>(field).value, field)).toBe("#00cc33"));
    await input.key("Escape");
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

  test("take back a font that was searched and pressed, while its list is open", async () => {
    run.app.seams.forcedFontPaths = [resolve("apps/desktop/fixtures/fonts/Roboto-Regular-6.ttf")];
    await page(({ wenu }) => wenu.addFonts());
    const isArial = (expected: boolean) => vi.waitFor(async () => expect(await page(({ texts }) => texts()[0]!.fontFamily === "Arial")).toBe(expected));
    await page(({ texts, select }) => select(texts()[0]!));
    await run.click("wenu-font-picker .current");
    await page(({ until }) => until(() => document.activeElement!.matches(".font-search")));
    await run.window.input.text("robo");
    await run.click("wenu-font-picker .font");
    await isArial(false);
    await run.window.input.key("KeyZ", ["control"]);
    await isArial(true);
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
