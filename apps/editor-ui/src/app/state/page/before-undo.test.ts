import { signal } from "@angular/core";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createBeforeUndo } from "./before-undo";

let undo: ReturnType<typeof createBeforeUndo>;
beforeEach(() => {
  vi.useFakeTimers();
  undo = createBeforeUndo();
});
afterEach(() => void vi.useRealTimers());

/** Whether undo may go ahead by now. */
async function isFree(after = 0): Promise<boolean> {
  let free = false;
  void undo.allDone().then(() => (free = true));
  await vi.advanceTimersByTimeAsync(after);
  return free;
}

test("undo waits for what an operation has begun, but not for a person who is still choosing", async () => {
  let choose = (_picture: string) => {};
  const choice = new Promise<string>((resolve) => (choose = resolve));
  const load = () => new Promise((done) => setTimeout(done, 500));
  const { exchange, selection } = undo.holdAll({ exchange: async (picture: Promise<string>) => (await picture, await load(), "exchanged"), selection: signal("photo") });
  const exchanged = exchange(choice);
  expect([selection(), await isFree()]).toEqual(["photo", true]);
  choose("other");
  await choice;
  expect([await isFree(100), await isFree(500)]).toEqual([false, true]);
  expect(await exchanged).toBe("exchanged");
});

test("undo goes ahead once nothing has moved for long: thirty photos may take longer, and a program that hangs never answers", async () => {
  const { land } = undo.holdAll({ land: (ms: number) => new Promise((landed) => setTimeout(landed, ms)) });
  for (const seconds of [10, 20, 30, 1000]) void land(seconds * 1000);
  expect([await isFree(40_000), await isFree(10_000)]).toEqual([false, false]);
  expect([await isFree(15_000), await isFree()]).toEqual([true, true]);
});

test("what fails is told once, to whoever asked for it, and keeps nobody waiting", async () => {
  const { add } = undo.holdAll({ add: () => Promise.reject(new Error("could not load it")) });
  await expect(add()).rejects.toThrow("could not load it");
  expect(await isFree()).toBe(true);
});
