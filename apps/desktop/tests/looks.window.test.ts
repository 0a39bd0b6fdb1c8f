import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { ElementRecord } from "@wenucraft/design-format";
import { PNG } from "pngjs";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { InPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { onBoard } from "./board";
import { documentOf, image, label, packageOf, pictureRef } from "./designs";
import { open, openNew } from "./editor";

const shape = (id: string, more: Partial<ElementRecord>): ElementRecord => ({ type: "rect", id, width: 100, height: 100, fill: "#0000ff", strokeWidth: 0, zunElementType: "shape", zunStyles: {}, ...more });
const source = { ...label("Look"), id: "source", left: 20, top: 20, fontSize: 60, zunElementType: "text", strokeWidth: 0, fill: "#ffaa00", zunStyles: {
  strokeChecked: true, strokeColor: "#ff0000", strokeValue: 10, strokeOpacity: 0.5, strokeLayers: [{ color: "#00ff00", width: 40, opacity: 0.5 }],
} };
const target = { ...label("Words"), id: "words", left: 150, top: 300, fontSize: 60, zunElementType: "text", strokeWidth: 0, zunStyles: { gradientChecked: true, gradientStartColor: "#000000", gradientEndColor: "#ffffff" } };
const square = new PNG({ width: 100, height: 100 });
square.data.fill(Buffer.from([0, 0, 255, 255]));
const pixels = PNG.sync.write(square);
const photo = { ...image(pictureRef(pixels)), id: "photo", left: 200, top: 450, width: 100, height: 100, scaleX: 1, scaleY: 1, strokeWidth: 0, zunElementType: "image", zunStyles: {} };
const frame = shape("frame", { left: 20, top: 550 });
const framed = { ...photo, id: "framed", left: 0, top: 530, scaleX: 1.4, scaleY: 1.4, clipPath: { ...frame, absolutePositioned: true } as ElementRecord };

let run: RunningApp;
let page: InPage;
const id = "wenu_Looks";
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
  await run.app.vault.importPackage(packageOf(id, documentOf("Looks", [[source, target, photo, framed, { ...frame, opacity: 0 }]]), { [pictureRef(pixels)]: pixels }));
  page = (await import("../src/page-driver/page-tools")).inPage(run.window);
  await run.window.reload();
  await open(page, "Looks");
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

const { middleOf, press } = onBoard(() => run);
const select = (name: string) => page(({ selectById }, name) => selectById(name), name);
const key = (code: string) => run.window.input.key(code, ["control", "alt"]);

async function exported(): Promise<PNG> {
  run.app.seams.forcedExportDir = run.folder;
  const { files } = await page(async ({ need, until, find, wenu }, id) => {
    need("header .save").click();
    await until(() => !find("header .save.dirty"));
    return wenu.exportImage!(id, { format: "png", scale: 1, transparent: true }) as Promise<{ files: string[] }>;
  }, id);
  return PNG.sync.read(readFileSync(files[0] ?? join(run.folder, "Looks.png")));
}

const pixelOf = ({ data, width }: { data: Uint8Array | number[]; width: number }, x: number, y: number) => Array.from(data.slice((y * width + x) * 4, (y * width + x) * 4 + 4));

test("a photo in a frame with round corners has none itself, in the PNG too", async () => {
  await select("frame");
  await page(({ need, enter }) => enter(need<HTMLInputElement>("input.corner-radius"), "50", "change"));
  const png = await exported();
  expect([pixelOf(png, 24, 554), pixelOf(png, 70, 600)]).toEqual([[0, 0, 0, 0], [0, 0, 255, 255]]);
});

test("a look with see-through strokes goes onto a text and a photo by keys, and looks the same in the PNG", async () => {
  const fills = () => page(({ canvas, idOf }) => canvas().getObjects().filter((object) => ["words", "photo"].includes(idOf(object))).map((object) => [typeof object.fill, object.strokeWidth]));
  const before = await fills();
  await select("source");
  await key("KeyC");
  for (const name of ["words", "photo"]) {
    await select(name);
    await key("KeyV");
  }
  await vi.waitFor(async () => expect(await fills()).toEqual([["string", 10], [expect.anything(), 10]]));
  const png = await exported();
  // Between the edge and the first stroke's, and between that and the second one's.
  const [near, far] = [pixelOf(png, 197, 500), pixelOf(png, 188, 500)];
  expect([near[0]! > 150, near[1]! > 60, Math.round(near[3]! / 10), far.slice(0, 3), Math.round(far[3]! / 10)]).toEqual([true, true, 19, [0, 255, 0], 13]);

  const board = await page(async ({ canvas, wait }) => {
    canvas().discardActiveObject();
    canvas().backgroundColor = "";
    canvas().renderAll();
    await wait(100);
    const drawn = canvas().toCanvasElement(1);
    return { width: drawn.width, data: Array.from(drawn.getContext("2d")!.getImageData(0, 0, drawn.width, 700).data) };
  });
  let different = 0;
  for (let y = 280; y < 600; y += 1) {
    for (let x = 120; x < 460; x += 1) if (pixelOf(png, x, y).some((value, i) => Math.abs(value - pixelOf(board, x, y)[i]!) > 40)) different += 1;
  }
  expect(different).toBeLessThan(340 * 320 * 0.005);

  await run.window.input.key("KeyZ", ["control"]);
  await run.window.input.key("KeyZ", ["control"]);
  await vi.waitFor(async () => expect(await fills()).toEqual(before));
});

test("an element's first colour can be had again after others of the page were tried", async () => {
  ({ page } = await openNew(run, "Colours", [[shape("a", { fill: "#cc3300" }), label("Ana")]]));
  const before = await page(({ pageText }) => pageText());
  await page(({ texts, select }) => select(texts()[0]!));
  for (const colour of ["#cc3300", "#ffffff", "#222222"]) {
    await run.click(`.fill-colour .chip[title="${colour}"]`);
    await vi.waitFor(async () => expect(await page(({ texts }) => texts()[0]!.fill)).toBe(colour));
  }
  await page(({ undoTo }, before) => undoTo(before), before);
});

test.each(["stroke", "shadow"])("a second %s can be taken away while the first is off", async (kind) => {
  ({ page } = await openNew(run, "Effects", [[shape("a", { left: 50, top: 300 })]]));
  const before = await page(({ pageText }) => pageText());
  await press(await middleOf("a"));
  for (const button of [`.fx-${kind}`, `.${kind}-add`, `.fx-${kind}`, `.${kind}-remove`]) await run.click(button);
  expect(await page(({ undoTo }, before) => undoTo(before), before)).toBe(4);
});

test("an outline's width stands in its box as it is", async () => {
  await press(await middleOf("a"));
  await run.click(".fx-stroke");
  await page(({ set }) => set('input[type=range][aria-label="Width"]', "2.5"));
  expect(await page(({ need }) => need<HTMLInputElement>('input.value[aria-label="Width"]').value)).toBe("2.5");
});
