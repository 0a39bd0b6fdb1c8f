import type { Shell } from "@wenucraft/desktop-shell";
import { expect, test, vi } from "vitest";
import { ENDLESS } from "../../tests/designs";
import { hangingDrawings } from "./drawing-trial";

vi.mock("node:timers/promises", () => ({ setTimeout: (_: number, value: unknown) => new Promise((resolve) => setImmediate(resolve, value)) }));

test.each([
  ["a healthy one on a busy computer", 200, []],
  ["one that hangs", 1000, ["party.svg"]],
])("a drawing's time is what the processor works, however long that takes: %s", async (_, workedInSecond, hanging) => {
  let seconds = 0;
  let finish = () => {};
  const window = {
    evaluate: () => new Promise<void>((resolve) => (finish = resolve)),
    processorClock: async () => async () => {
      if (++seconds === 30) finish();
      return seconds * workedInSecond;
    },
    onCrashed: () => () => {},
    destroy: async () => {},
  };
  const shell = { createWindow: async () => window } as unknown as Shell;
  expect(await hangingDrawings(shell, new Map([["party.svg", Buffer.from("<svg/>")]]))).toEqual(hanging);
});

test("drawings that are refused unseen don't keep the healthy ones after them from being tried", async () => {
  const files = new Map(["a", "b", "c"].map((name) => [`${name}.svg`, ENDLESS]));
  files.set("party.svg", Buffer.from("<svg/>"));
  const window = { evaluate: async () => {}, processorClock: async () => async () => 0, onCrashed: () => () => {}, destroy: async () => {} };
  const shell = { createWindow: async () => window } as unknown as Shell;
  expect(await hangingDrawings(shell, files)).toEqual(["a.svg", "b.svg", "c.svg"]);
});
