import type { ElementRecord } from "@wenucraft/design-format";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { InPage } from "../src/selftest/page-tools";
import { type RunningApp, startApp } from "./app";
import { label } from "./designs";
import { open, openNew } from "./editor";

const headline: ElementRecord = {
  ...label("Happy\nBirthday"), id: "headline", left: 100, top: 240, width: 300, fontSize: 48, textAlign: "center", zunElementType: "text", strokeWidth: 0,
  styles: { 0: { 0: { fill: "#ff0000" } }, 1: { 2: { fill: "#0000ff" } } },
};
const photo: ElementRecord = { type: "rect", id: "photo", left: 0, top: 0, width: 500, height: 700, fill: "#88bb44", zunElementType: "shape", clipPath: { ...headline, absolutePositioned: true } };
const follower: ElementRecord = { ...headline, id: "follower", fill: "#00aaaa", styles: {}, zunFlowObjectId: "headline", zunFlowObjectPercent: 50 };

let run: RunningApp;
let page: InPage;
let id: string;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
  ({ page, id } = await openNew(run, "Shapes", [[photo, headline, follower]]));
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

const choose = (shape: string) => run.click(`wenu-transformation [data-type=${shape}]`);
const chosen = () => page(({ find }) => find("wenu-transformation .type.on")?.dataset["type"]);

/** The headline with what belongs to it, as the canvas holds them. */
const state = () =>
  page(({ canvas, idOf }) => {
    interface Text {
      type: string;
      text: string;
      styles: Record<number, Record<number, { fill: string }>>;
      getCenterPoint(): { x: number; y: number };
    }
    const object = (id: string) => canvas().getObjects().find((other) => idOf(other) === id)!;
    const [text, mask, follower] = [object("headline"), object("photo").clipPath!, object("follower")] as unknown as [Text, Text, Text];
    const apart = (other: Text) => Math.hypot(other.getCenterPoint().x - text.getCenterPoint().x, other.getCenterPoint().y - text.getCenterPoint().y);
    const colours = Object.values(text.styles).flatMap((line) => Object.values(line).map(({ fill }) => fill));
    return { types: [text.type, mask.type, follower.type], text: text.text, colours, apart: [mask, follower].map((other) => Math.round(apart(other))) };
  });

/** Where the photo shows through the letters: the middle of what is green. */
const ink = () =>
  page(({ canvas }) => {
    const picture = canvas().toCanvasElement(1, { filter: (object) => (object as { id?: string }).id === "photo" });
    const { data } = picture.getContext("2d")!.getImageData(0, 0, picture.width, picture.height);
    const [xs, ys]: [number[], number[]] = [[], []];
    for (let i = 0; i < data.length; i += 4) {
      if (data[i] !== 0x88 || data[i + 1] !== 0xbb) continue;
      xs.push((i / 4) % picture.width);
      ys.push(Math.floor(i / 4 / picture.width));
    }
    const middle = (values: number[]) => (values.reduce((a, b) => Math.min(a, b)) + values.reduce((a, b) => Math.max(a, b))) / 2 / canvas().getZoom();
    return { x: middle(xs), y: middle(ys) };
  });

test("a headline takes every shape and is straight again, with all that belongs to it; each press is one undo step", async () => {
  await page(({ selectById }) => selectById("headline"));
  const before = await state();
  const place = await ink();
  const kinds = { custom: "textPath", distort: "curvedText", circle: "textPath", angle: "curvedText", arch: "curvedText", rise: "curvedText", wave: "textPath", flag: "curvedText", none: "textbox" };
  for (const [shape, type] of Object.entries(kinds)) {
    await choose(shape);
    await vi.waitFor(async () => expect(await chosen()).toBe(shape));
    expect(await state()).toEqual({ ...before, types: [type, type, type] });
    const { x, y } = await ink();
    expect([shape, Math.abs(x - place.x) < 25, Math.abs(y - place.y) < 25]).toEqual([shape, true, true]);
  }
  await page(({ shortcut }) => shortcut("KeyZ"));
  await page(({ selectById }) => selectById("headline"));
  await vi.waitFor(async () => expect(await chosen()).toBe("flag"));

  await page(async ({ need, until, find }) => {
    need("header .save").click();
    await until(() => !find("header .save.dirty"));
    need("header .back").click();
  });
  expect(run.app.vault.get(id)!.document.pages[0]!.elements.map(({ type }) => type)).toEqual(["rect", "curvedText", "curvedText"]);
  await open(page, "Shapes");
  expect(await state()).toEqual({ ...before, types: ["curvedText", "curvedText", "curvedText"] });
});

test("a finished shape is locked until it is opened again", async () => {
  await page(({ selectById }) => selectById("headline"));
  const isLocked = () => page(({ need }) => need<HTMLInputElement>(".transform-amount").disabled);
  await run.click(".transform-confirm");
  await vi.waitFor(async () => expect(await isLocked()).toBe(true));
  await run.click(".transform-edit");
  await vi.waitFor(async () => expect(await isLocked()).toBe(false));
  await run.click(".transform-reset");
  await vi.waitFor(async () => expect(await chosen()).toBe("none"));
});
