import { canvasOf, type model } from "@wenucraft/canvas-engine";
import { expect, test } from "vitest";
import { rasterize, thumbnail } from "./raster";
import { drawPage } from "./svg/testing";

async function read(url: string | Promise<string>): Promise<{ width: number; height: number; at(x: number, y: number): number[] }> {
  const picture = new Image();
  picture.src = await url;
  await picture.decode();
  const [{ width, height }, ctx] = canvasOf(picture.width, picture.height);
  ctx.drawImage(picture, 0, 0);
  return { width, height, at: (x, y) => [...ctx.getImageData(x, y, 1, 1).data] };
}

const square = { type: "rect", left: 50, top: 50, width: 100, height: 100, strokeWidth: 0, fill: "#0000ff" };
const hole = { ...square, left: 80, top: 80, width: 40, height: 40, fill: "#000000", globalCompositeOperationInDownload: "destination-out" };
const RED = [255, 0, 0, 255];
const BLUE = [0, 0, 255, 255];
const BLACK = [0, 0, 0, 255];
const CLEAR = [0, 0, 0, 0];

test.each([
  ["", [square, hole]],
  [" in a group", [{ type: "group", left: 50, top: 50, width: 100, height: 100, objects: [{ ...square, left: -50, top: -50 }, { ...hole, left: -20, top: -20 }] }]],
])("a PNG without the page's colour is cut by an element%s that does so in downloads; the page stays as it was", async (_, objects) => {
  const canvas = await drawPage(objects, { background: "#ff0000" });
  const colours = async (transparent: boolean) => {
    const { width, at } = await read(rasterize(2, "png", 0.92, transparent));
    return [width, at(10, 10), at(110, 110), at(200, 200)];
  };
  const coloured = [400, RED, BLUE, BLACK];
  expect(await colours(false)).toEqual(coloured);
  expect(await colours(true)).toEqual([400, CLEAR, BLUE, CLEAR]);
  expect(await colours(false)).toEqual(coloured);
  expect(canvas.backgroundColor).toBe("#ff0000");
});

test.each([
  ["no colour", "", [square], [255, 255, 255]],
  ["a see-through colour", "rgba(255, 0, 0, 0.5)", [square], [255, 127, 127]],
  ["a hole", "#00ff00", [{ ...square, left: 0, top: 0, globalCompositeOperation: "destination-out" }], [255, 255, 255]],
])("a picture is white behind a page with %s", async (_, background, objects, colour) => {
  const canvas = await drawPage(objects, { background });
  for (const [format, transparent] of [["jpeg", true], ["png", false]] as const) {
    const { at } = await read(rasterize(1, format, 1, transparent));
    at(20, 20).forEach((value, channel) => expect(Math.abs(value - [...colour, 255][channel]!), format).toBeLessThan(4));
  }
  expect(canvas.backgroundColor).toBe(background);
});

test("what blends is in the picture of a page without a colour, too", async () => {
  await drawPage([{ ...square, globalCompositeOperation: "screen" }], { background: "" });
  for (const format of ["png", "jpeg"] as const) {
    const { at } = await read(rasterize(1, format, 1));
    at(100, 100).forEach((value, channel) => expect(Math.abs(value - BLUE[channel]!), format).toBeLessThan(4));
  }
});

test("thin coloured lines are as bright in a JPEG as on the page", async () => {
  const lines = Array.from({ length: 20 }, (_, line) => ({ ...square, left: 20 + 8 * line, width: 1, fill: "#ff0000" }));
  await drawPage(lines, { background: "#0000ff" });
  const { at } = await read(rasterize(1, "jpeg"));
  for (const [x, colour] of [[20, RED], [24, BLUE], [100, RED]] as const) at(x, 100).forEach((value, channel) => expect(Math.abs(value - colour[channel]!)).toBeLessThan(30));
});

test("a picture's sides are rounded, not cut off", async () => {
  await drawPage([], { width: 101, height: 67 });
  expect(await read(rasterize(1.497, "png"))).toMatchObject({ width: 151, height: 100 });
});

test("a group as large as the page is as sharp as its members alone would be", async () => {
  const group = { type: "group", left: 0, top: 0, width: 400, height: 400, objects: [{ ...square, left: -200, top: -200, width: 400, height: 400, fill: "#ffffff" }, { ...square, left: -100, fill: "#000000" }] };
  await drawPage([group], { width: 400, height: 400 });
  const { at } = await read(rasterize(8, "png"));
  expect([at(798, 2200), at(801, 2200)]).toEqual([[255, 255, 255, 255], BLACK]);
});

test.each([
  [1000, 250, 512, 128],
  [300, 200, 300, 200],
  [4000, 1, 512, 1],
  // More than a surface can hold.
  [20000, 20000, 512, 512],
])("the thumbnail of a page of %i × %i is %i × %i, on white", async (width, height, shownWidth, shownHeight) => {
  await drawPage([{ ...square, left: width / 2, top: 0, width, height, fill: "#000000" }], { width, height, background: "" });
  const picture = await read(thumbnail(512));
  expect(picture).toMatchObject({ width: shownWidth, height: shownHeight });
  expect([picture.at(0, 0), picture.at(shownWidth - 1, 0)]).toEqual([[255, 255, 255, 255], BLACK]);
});

test("an adjusted photo is filtered only as large as it gets in the file", async () => {
  const [photo, ctx] = canvasOf(4000, 2000);
  ctx.fillStyle = "#ffff00";
  ctx.fillRect(0, 0, 4000, 2000);
  const canvas = await drawPage([{ type: "image", src: photo.toDataURL(), left: 0, top: 0, width: 4000, height: 2000, scaleX: 0.05, scaleY: 0.05, strokeWidth: 0, filters: [{ type: "Invert" }] }]);
  const { at } = await read(rasterize(4, "png"));
  expect(at(400, 200)).toEqual(BLUE);
  const { width } = (canvas.item(0) as model.FabricImage)._element;
  expect(width).toBeGreaterThanOrEqual(800);
  expect(width).toBeLessThan(1600);
});
