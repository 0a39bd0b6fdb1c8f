import type { ElementRecord } from "@wenucraft/design-format";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { InPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { openNew } from "./editor";

type Point = { x: number; y: number };

const shape = (id: string, more: Partial<ElementRecord>): ElementRecord => ({ type: "rect", id, left: 0, top: 0, width: 100, height: 100, strokeWidth: 0, zunElementType: "shape", ...more });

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

/** Where a point of the page stands in the window. */
const inWindow = (point: Point) =>
  page(({ canvas, atRest }, { x, y }) => atRest(() => {
    const { left, top } = canvas().upperCanvasEl.getBoundingClientRect();
    const [zoom, , , , panX, panY] = canvas().viewportTransform;
    return { x: left + x * zoom + panX, y: top + y * zoom + panY };
  }), point);

async function drag(from: Point, to: Point, clickCount = 1): Promise<void> {
  const { input } = run.window;
  await input.mouse({ type: "move", ...from });
  await input.mouse({ type: "down", ...from, clickCount });
  for (const part of [0.3, 0.7, 1]) await input.mouse({ type: "move", x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part });
  await input.mouse({ type: "up", ...to, clickCount });
}

const placeOf = (id: string) =>
  page(({ canvas, idOf }, wanted) => {
    const { left, top, width, height } = canvas().getObjects().find((object) => idOf(object) === wanted)!.getBoundingRect();
    return [left, top, width, height].map(Math.round);
  }, id);

/** The middle of the window's picture around a point: red, green, blue. */
async function colourAt({ x, y }: Point): Promise<number[]> {
  const { width, rgba } = (await run.app.shell.images.decode(await run.window.capture()))!;
  const scale = width / (await page(() => innerWidth));
  const at = (Math.round(y * scale) * width + Math.round(x * scale)) * 4;
  return [...rgba.subarray(at, at + 3)];
}

test("a corner beyond the page is pulled, and an element beside the page brought back", async () => {
  ({ page } = await openNew(run, "Card", [[shape("wide", { left: -60, top: 200, width: 620, fill: "#cc3300" }), shape("lost", { left: 540, top: 40, fill: "#0033cc" })]]));
  await drag(await inWindow({ x: 250, y: 250 }), await inWindow({ x: 250, y: 250 }));
  const corner = await inWindow({ x: 560, y: 300 });
  expect((await colourAt({ x: corner.x - 3, y: corner.y })).every((channel) => channel > 200)).toBe(true);
  await drag(corner, await inWindow({ x: 250, y: 250 }));
  const [left, , width] = await placeOf("wide");
  expect([left, width]).toEqual([-60, expect.closeTo(310, -1)]);

  // Beside the page nothing is to be seen or picked; the keyboard reaches it.
  const beside = await inWindow({ x: 580, y: 90 });
  await drag(beside, beside);
  expect(await page(({ canvas }) => canvas().getActiveObject()?.type)).toBeUndefined();
  await run.window.input.key("Tab");
  await vi.waitFor(async () => expect(await page(({ canvas, idOf }) => idOf(canvas().getActiveObject()!))).toBe("lost"));
  // Among several, a click beside the page does what it does on it.
  const chosenBy = async (at: Point) => {
    await run.window.input.key("KeyA", ["control"]);
    await drag(at, at);
    return page(({ canvas, idOf }) => canvas().getActiveObjects().map(idOf));
  };
  expect([await chosenBy(await inWindow({ x: 580, y: 180 })), await chosenBy(beside)]).toEqual([[], ["lost"]]);
  // A click, and at once the press that pulls.
  await drag(beside, beside);
  await drag(beside, await inWindow({ x: 280, y: 90 }), 2);
  expect((await placeOf("lost"))[0]).toBeLessThan(260);
});

test("the largest page at the largest zoom shows what is in sight, and can be worked on there", async () => {
  const text: ElementRecord = { type: "textbox", id: "word", text: "Tea", left: 1900, top: 1960, width: 200, fontSize: 40, fontFamily: "Arial", textAlign: "center", fill: "#ffffff", zunElementType: "text" };
  ({ page } = await openNew(run, "Poster", [[shape("red", { left: 1000, top: 1000, width: 2000, height: 2000, fill: "#ff0000" }), text]], { width: 4000, height: 4000, bleed: true, bleed_value: 0.5 }));
  await page(({ canvas, need }) => {
    const board = need("wenu-canvas .stage");
    const wheel = () => board.dispatchEvent(new WheelEvent("wheel", { ctrlKey: true, deltaY: -3000, clientX: board.clientWidth / 2, clientY: board.clientHeight / 2 + 48, bubbles: true, cancelable: true }));
    for (let step = 0; step < 3 && canvas().getZoom() < 8; step += 1) wheel();
  });
  await vi.waitFor(async () => expect(await page(({ canvas }) => canvas().getZoom())).toBe(8));
  await page(({ need }) => {
    const board = need("wenu-canvas .stage");
    board.scrollTo((board.scrollWidth - board.clientWidth) / 2, (board.scrollHeight - board.clientHeight) / 2);
  });
  await vi.waitFor(async () => expect(await colourAt(await inWindow({ x: 1960, y: 1960 }))).toEqual([255, 0, 0]));

  const word = await inWindow({ x: 2000, y: 1983 });
  for (const clickCount of [1, 2]) {
    for (const type of ["down", "up"] as const) await run.window.input.mouse({ type, ...word, clickCount });
  }
  await vi.waitFor(async () => expect(await page(({ canvas }) => (canvas().getActiveObject() as unknown as { isEditing?: boolean })?.isEditing)).toBe(true));
  await run.window.input.key("End");
  await run.window.input.text("s");
  await run.window.input.key("Escape");
  const textOf = () => page(({ canvas }) => (canvas().getObjects()[1] as unknown as { text: string }).text);
  expect(await textOf()).toBe("Teas");
  await run.click('header button[title^="Undo"]');
  await vi.waitFor(async () => expect(await textOf()).toBe("Tea"));
  const guide = await page(({ canvas }) => {
    const { left, top, width, height } = canvas().getObjects().at(-1)!.getBoundingRect();
    return { left, top, right: left + width, bottom: top + height };
  });
  expect(guide).toEqual({ left: expect.closeTo(0, -1), top: expect.closeTo(0, -1), right: expect.closeTo(4000, -1), bottom: expect.closeTo(4000, -1) });
});
