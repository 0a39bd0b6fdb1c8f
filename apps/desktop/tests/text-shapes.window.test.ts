import type { ElementRecord } from "@wenucraft/design-format";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { InPage } from "../src/page-driver/page-tools";
import { steadyPage } from "../src/page-driver/steps";
import { type RunningApp, startApp } from "./app";
import { label } from "./designs";
import { open, openNew } from "./editor";

const headline: ElementRecord = {
  ...label("Happy\nBirthday"), id: "headline", left: 100, top: 240, width: 300, fontSize: 30, textAlign: "center", zunElementType: "text", strokeWidth: 0,
  styles: { 0: { 0: { fill: "#ff0000" } }, 1: { 2: { fill: "#0000ff" } } },
};
const photo: ElementRecord = { type: "rect", id: "photo", left: 0, top: 0, width: 500, height: 700, fill: "#88bb44", zunElementType: "shape", clipPath: { ...headline, absolutePositioned: true } };
const follower: ElementRecord = { ...headline, id: "follower", fill: "#00aaaa", styles: {}, zunFlowObjectId: "headline", zunFlowObjectPercent: 50 };

let run: RunningApp;
let page: InPage;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
  ({ page } = await openNew(run, "Shapes", [[photo, headline, follower]]));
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
    // A curve counts its letters across lines.
    const lines = text.type === "curvedText" ? [text.text] : text.text.split("\n");
    const colours = Object.entries(text.styles).flatMap(([line, letters]) => Object.entries(letters).map(([index, { fill }]) => [lines[Number(line)]![Number(index)], fill]));
    return { types: [text.type, mask.type, follower.type], text: follower.text, colours: Object.fromEntries(colours) as object, apart: [mask, follower].map((other) => Math.round(apart(other))) };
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

const KINDS = { custom: "textPath", distort: "curvedText", circle: "textPath", angle: "curvedText", arch: "curvedText", rise: "curvedText", wave: "textPath", flag: "curvedText", none: "textbox" };
const MIDDLE = { x: 250, y: 277 };

async function expectShape(shape: string, type: string): Promise<void> {
  await page(({ selectById }) => selectById("headline"));
  await vi.waitFor(async () => expect(await chosen()).toBe(shape));
  expect(await state()).toEqual({ types: [type, type, type], text: "Happy\nBirthday", colours: { H: "#ff0000", r: "#0000ff" }, apart: [0, 0] });
  const { x, y } = await ink();
  // The boxes of letters reach a little further than their ink.
  expect([shape, Math.abs(x - MIDDLE.x) < 8, Math.abs(y - MIDDLE.y) < 8]).toEqual([shape, true, true]);
}

test("a headline takes every shape and is straight again, with all that belongs to it; each press is one undo step", async () => {
  await page(({ selectById }) => selectById("headline"));
  const showsAgain = (shape: string) =>
    vi.waitFor(async () => {
      await page(({ selectById }) => selectById("headline"));
      expect(await chosen()).toBe(shape);
    });
  let former = "none";
  let pages = 1;
  for (const [shape, type] of Object.entries(KINDS)) {
    await choose(shape);
    await expectShape(shape, type);
    await page(({ shortcut }) => shortcut("KeyZ"));
    await showsAgain(former);
    await page(({ shortcut }) => shortcut("KeyZ", { shift: true }));
    await showsAgain(shape);
    former = shape;
    // Each shape stays on a page of its own.
    pages += 1;
    await page(({ clickInPageBar, pageLabel }, label) => clickInPageBar("Duplicate this page", 0, () => pageLabel() === label), `${pages} / ${pages}`);
    await page(steadyPage, 100);
    await page(({ selectById }) => selectById("headline"));
  }

  await page(async ({ save, need }) => {
    await save();
    need("header .back").click();
  });
  await open(page, "Shapes");
  for (const [shape, type] of Object.entries(KINDS)) {
    await expectShape(shape, type);
    await page(({ clickInPageBar, pageLabel }, before) => clickInPageBar("Next page", 0, () => pageLabel() !== before), await page(({ pageLabel }) => pageLabel()));
    await page(steadyPage, 100);
  }
});

test("a finished shape is locked until it is opened again", async () => {
  await page(({ selectById }) => selectById("headline"));
  await choose("arch");
  const isLocked = () => page(({ need }) => need<HTMLInputElement>(".transform-amount").disabled);
  await run.click(".transform-confirm");
  await vi.waitFor(async () => expect(await isLocked()).toBe(true));
  await run.click(".transform-edit");
  await vi.waitFor(async () => expect(await isLocked()).toBe(false));
  await run.click(".transform-reset");
  await vi.waitFor(async () => expect(await chosen()).toBe("none"));
});
