import type { Shell, ShellWindow } from "@wenucraft/desktop-shell";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { WaitingWindow } from "./waiting-window";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function openWindow() {
  let crash = () => {};
  const window = { closed: false, onCrashed: (listener: () => void) => (crash = listener), destroy: vi.fn(async () => void (window.closed = true)) };
  return { window: window as unknown as ShellWindow, crash: () => crash() };
}
const shell = {} as Shell;
const waiting = new WaitingWindow(1000);

test("a window serves one caller at a time, and of two that are given back one closes", async () => {
  const [first, second] = [openWindow().window, openWindow().window];
  waiting.prepare(shell, async () => first);
  expect(await Promise.all([waiting.take(shell), waiting.take(shell)])).toEqual([first, null]);
  await waiting.keep(shell, first);
  await waiting.keep(shell, second);
  expect([first.closed, second.closed]).toEqual([false, true]);
  expect(await waiting.take(shell)).toBe(first);
});

test("a window that nobody needs any more closes, and its time begins anew with each use", async () => {
  const { window } = openWindow();
  await waiting.keep(shell, window);
  await vi.advanceTimersByTimeAsync(900);
  await waiting.keep(shell, (await waiting.take(shell))!);
  await vi.advanceTimersByTimeAsync(900);
  expect(window.closed).toBe(false);
  await vi.advanceTimersByTimeAsync(100);
  expect(window.closed).toBe(true);
});

test("nobody gets a window that crashed as it waited, or that couldn't be opened", async () => {
  const { window, crash } = openWindow();
  await waiting.keep(shell, window);
  await vi.advanceTimersByTimeAsync(0);
  crash();
  expect([await waiting.take(shell), window.closed]).toEqual([null, true]);
  waiting.prepare(shell, () => Promise.reject(new Error("no room")));
  expect(await waiting.take(shell)).toBeNull();
});
