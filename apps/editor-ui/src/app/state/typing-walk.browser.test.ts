/// <reference types="vite/client" />
import type { model } from "@wenucraft/canvas-engine";
import { afterEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { CanvasBridge } from "./canvas-bridge";
import { falseColour, fieldBeside, openDesign, randomFrom, shape, words } from "./testing";

/** Another walk: VITE_SEED=7 npm test -- state/typing */
const given = import.meta.env["VITE_SEED"] as string | undefined;
const ACTIONS = 60;

const red = { fill: "#cc3300" };
const blue = { fill: "#0033cc", fontWeight: "bold" };
const photo = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="240" height="80"><path fill="#393" d="M0 0H240V80H0Z"/></svg>')}`;
const shapes = (name: string) => Array.from({ length: 5 }, (_, at) => shape(name + at, { left: 20 + 40 * at, top: 30 + 20 * at, angle: 25 * at, fill: `hsla(${at * 50}, 60%, 50%, 0.5)` }));
const elements = [
  ...shapes("below"),
  { type: "image", id: "photo", src: photo, left: 10, top: 10, width: 240, height: 80, zunElementType: "image" },
  words("card", "Happy day\ndear Anna!", { width: 110, styles: { 0: { 0: red, 1: red, 2: red }, 1: { 5: blue, 6: blue, 7: blue, 8: blue } } }),
  shape("veil", { left: 60, width: 100, height: 200, fill: "#ffcc00", globalCompositeOperation: "multiply" }),
  ...shapes("above"),
  words("echo", "Happy day\ndear Anna!", { top: 150, zunFlowObjectId: "card" }),
];

/** A text that isn't typed on the board is typed in the field beside it, whatever its form. */
const forms: Record<string, ((bridge: CanvasBridge) => unknown)[]> = {
  "on the board": [],
  "as a box": [],
  "as an arch": [(bridge) => bridge.setCurved(true)],
  "as a wave": [(bridge) => bridge.setTextPath(true), (bridge) => bridge.setTextPathShape({ shape: "wave" })],
};
const walks: [string, number][] = given
  ? Object.keys(forms).map((form) => [form, Number(given)])
  : [["on the board", 1], ["on the board", 2], ["on the board", 3], ["as a box", 4], ["as an arch", 5], ["as a wave", 6]];

afterEach(() => void vi.restoreAllMocks());

test.each(walks)("whatever is typed into a text with coloured words, the board shows it, and undo and redo lead back to the same records: %s, seed %i", async (form, seed) => {
  const { bridge, canvas, object, close } = await openDesign([{ elements, background: "#ffffff" }]);
  const random = randomFrom(seed);
  const any = <T>(list: T[]): T => list[Math.floor(random() * list.length)]!;
  let now = 0;
  vi.spyOn(Event.prototype, "timeStamp", "get").mockImplementation(() => now);

  const record = () => JSON.stringify(bridge.serialisePage());
  const text = () => object("card") as model.IText;
  bridge.selectLayer("card");
  const field = form === "on the board" ? null : fieldBeside(bridge);
  const isOpen = () => (field ? document.activeElement === field && bridge.selection()?.id === "card" : text().isEditing);
  const open = () => {
    bridge.selectLayer("card");
    if (field) field.focus();
    else text().enterEditing();
  };
  const walked: string[] = [];
  const where = () => `seed ${seed}: ${walked.join(" ")}`;
  /** After every key: undo never leads to a page that nobody has seen. */
  const seen = new Set([record()]);
  const [first] = seen;
  for (const prepare of [...forms[form]!, () => bridge.maskImage("card", "photo")]) {
    await prepare(bridge);
    seen.add(record());
  }

  async function go(step: "undo" | "redo"): Promise<string> {
    const wasOpen = isOpen();
    await bridge[step]();
    walked.push(step);
    expect([isOpen(), seen.has(record())], where()).toEqual([wasOpen, true]);
    // Left, the field of these tests shows what was typed there last.
    if (field && wasOpen) expect(field.value, where()).toBe(text().text);
    return record();
  }

  async function thereAndBack(): Promise<void> {
    const passed = [record()];
    const back = Math.ceil(random() * 5);
    while (passed.length <= back && bridge.canUndo()) passed.push(await go("undo"));
    for (const page of passed.slice(0, -1).reverse()) expect(await go("redo"), where()).toBe(page);
    for (const page of passed.slice(1, Math.ceil(random() * 5))) expect(await go("undo"), where()).toBe(page);
  }

  const keys = ["a", "b", "Z", " ", "祝你生日快乐", "สุขสันต์วันเกิด", "{Enter}", "{Backspace}", "{Backspace}", "{Delete}", "{ArrowLeft}", "{ArrowUp}", "{End}", "{Shift>}{ArrowLeft}{ArrowLeft}{/Shift}", "{Control>}a{/Control}"];
  const others: Record<string, () => unknown> = {
    pause: () => (now += 1000),
    bold: () => bridge.toggleBold(),
    green: () => bridge.applyEach({ fill: "#00cc33" }),
    hide: () => bridge.toggleLayerVisible(any(["below1", "above3"])),
    restack: () => bridge.order(random() < 0.5 ? "bring_to_front" : "send_to_back"),
    leave: () => (field ? field.blur() : bridge.deselect()),
    undo: thereAndBack,
  };

  while (walked.length < ACTIONS) {
    if (!isOpen()) open();
    const action = any([...keys, ...keys, ...Object.keys(others)]);
    walked.push(action);
    if (others[action]) await others[action]();
    else await userEvent.keyboard(action);
    seen.add(record());
    expect(falseColour(canvas), `as drawn afresh, ${where()}`).toBeLessThan(13);
  }
  while (bridge.canUndo()) await go("undo");
  expect(record(), where()).toBe(first);
  field?.remove();
  await close();
});
