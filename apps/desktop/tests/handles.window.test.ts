import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { InPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { label } from "./designs";
import { openNew } from "./editor";

let run: RunningApp;
let page: InPage;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
  const text = { ...label("Happy Birthday"), id: "text", left: 100, top: 300, width: 300, fontSize: 40, textAlign: "center", zunElementType: "text", strokeWidth: 0 };
  const behind = { type: "rect", id: "behind", left: 0, top: 0, width: 500, height: 700, fill: "#eeeeee", strokeWidth: 0, zunElementType: "shape" };
  ({ page } = await openNew(run, "Handles", [[behind, text]]));
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

const state = () =>
  page(({ canvas, idOf, atRest }) => atRest(() => {
    const text = canvas().getObjects().find((object) => idOf(object) === "text")! as unknown as { radius: number; type: string; left: number; getCenterPoint(): { x: number; y: number } };
    const { left, top } = canvas().upperCanvasEl.getBoundingClientRect();
    const { x, y } = text.getCenterPoint();
    const zoom = canvas().getZoom();
    return { radius: text.radius, type: text.type, left: text.left, at: { x: left + x * zoom, y: top + y * zoom }, zoom, chosen: canvas().getActiveObjects().map(idOf) };
  }));
const boardTop = () => page(({ need }) => need("wenu-canvas .stage").getBoundingClientRect().top);

async function drag(from: { x: number; y: number }, to: { x: number; y: number }): Promise<void> {
  const { mouse } = run.window.input;
  await mouse({ type: "move", ...from });
  await mouse({ type: "down", ...from });
  for (const share of [0.3, 0.6, 1]) await mouse({ type: "move", x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share });
  await mouse({ type: "up", ...to });
}

test("a headline is bent by the dot above it, which is in reach however flat the arc is; then it can be moved", async () => {
  await page(({ selectById }) => selectById("text"));
  await run.click("wenu-transformation [data-type=arch]");
  await vi.waitFor(async () => expect((await state()).type).toBe("curvedText"));
  const flat = await state();
  // Far above the board; its dot stands at the board's edge.
  expect(flat.at.y - flat.radius * flat.zoom).toBeLessThan(await boardTop());
  const dot = { x: flat.at.x, y: (await boardTop()) + 12 };
  await drag(dot, { x: dot.x, y: (dot.y + flat.at.y) / 2 });
  const bent = await state();
  expect([Math.round((bent.radius / flat.radius) * 10), bent.chosen]).toEqual([5, ["text"]]);
  expect(Math.hypot(bent.at.x - flat.at.x, bent.at.y - flat.at.y)).toBeLessThan(1);

  await page(({ shortcut }) => shortcut("KeyZ"));
  await vi.waitFor(async () => expect((await state()).radius).toBe(flat.radius));
  // On the letters, wherever one has ink.
  const ink = await page(({ canvas }) => {
    const text = canvas().getObjects()[1]!;
    const { left, top } = canvas().upperCanvasEl.getBoundingClientRect();
    const zoom = canvas().getZoom();
    for (let x = -100; x < 100; x += 1) {
      const at = text.getCenterPoint().scalarMultiply(zoom);
      if (!canvas().isTargetTransparent(text, at.x + x, at.y)) return { x: left + at.x + x, y: top + at.y };
    }
    throw new Error("The text has no ink.");
  });
  await drag(ink, { x: ink.x + 40, y: ink.y + 30 });
  const moved = await state();
  expect([Math.round((moved.left - flat.left) * flat.zoom / 10), moved.radius]).toEqual([4, flat.radius]);
});
