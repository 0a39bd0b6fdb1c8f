/// <reference types="vite/client" />
import type { model } from "@wenucraft/canvas-engine";
import { afterEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { openDesign, randomFrom, words } from "./testing";

/** Another walk: VITE_SEED=7 npm test -- state/typing */
const given = import.meta.env["VITE_SEED"] as string | undefined;
const SEEDS = [1, 2, 3];
const ACTIONS = 60;

const red = { fill: "#cc3300" };
const blue = { fill: "#0033cc", fontWeight: "bold" };
const elements = [
  words("card", "Happy day\ndear Anna!", { styles: { 0: { 0: red, 1: red, 2: red }, 1: { 5: blue, 6: blue, 7: blue, 8: blue } } }),
  words("echo", "Happy day\ndear Anna!", { top: 150, zunFlowObjectId: "card" }),
];

afterEach(() => void vi.restoreAllMocks());

test.each(given ? [Number(given)] : SEEDS)("whatever is typed into a text with coloured words, undo and redo lead back to the same records: seed %i", async (seed) => {
  const { bridge, object, close } = await openDesign([{ elements }]);
  const random = randomFrom(seed);
  const any = <T>(list: T[]): T => list[Math.floor(random() * list.length)]!;
  let now = 0;
  vi.spyOn(Date, "now").mockImplementation(() => now);

  const record = () => JSON.stringify(bridge.serialisePage());
  const text = () => object("card") as model.IText;
  const open = () => {
    bridge.selectLayer("card");
    text().enterEditing();
  };
  const walked: string[] = [];
  const where = () => `seed ${seed}: ${walked.join(" ")}`;
  /** After every key: undo never leads to a page that nobody has seen. */
  const seen = new Set([record()]);
  const [first] = seen;

  async function go(step: "undo" | "redo"): Promise<string> {
    const isOpen = text().isEditing;
    await bridge[step]();
    walked.push(step);
    expect([text().isEditing, seen.has(record())], where()).toEqual([isOpen, true]);
    return record();
  }

  async function thereAndBack(): Promise<void> {
    const passed = [record()];
    const back = Math.ceil(random() * 5);
    while (passed.length <= back && bridge.canUndo()) passed.push(await go("undo"));
    for (const page of passed.slice(0, -1).reverse()) expect(await go("redo"), where()).toBe(page);
    for (const page of passed.slice(1, Math.ceil(random() * 5))) expect(await go("undo"), where()).toBe(page);
  }

  const keys = ["a", "b", "Z", " ", "{Enter}", "{Backspace}", "{Backspace}", "{Delete}", "{ArrowLeft}", "{ArrowUp}", "{End}", "{Shift>}{ArrowLeft}{ArrowLeft}{/Shift}", "{Control>}a{/Control}"];
  const others: Record<string, () => unknown> = {
    pause: () => (now += 1000),
    bold: () => bridge.toggleBold(),
    green: () => bridge.applyEach({ fill: "#00cc33" }),
    leave: () => bridge.deselect(),
    undo: thereAndBack,
  };

  while (walked.length < ACTIONS) {
    if (!text().isEditing) open();
    const action = any([...keys, ...keys, ...Object.keys(others)]);
    walked.push(action);
    if (others[action]) await others[action]();
    else await userEvent.keyboard(action);
    seen.add(record());
  }
  while (bridge.canUndo()) await go("undo");
  expect(record(), where()).toBe(first);
  await close();
});
