import { expect, it, vi } from "vitest";
import { canvasOf } from "../surface";
import { codesFor } from "./huffman";
import { jpegOf } from "./jpeg";

const pixelsOf = (ctx: CanvasRenderingContext2D) => ctx.getImageData(0, 0, ctx.canvas.width, ctx.canvas.height).data;

async function read(file: Blob): Promise<Uint8ClampedArray> {
  const picture = await createImageBitmap(file);
  const [, ctx] = canvasOf(picture.width, picture.height);
  ctx.drawImage(picture, 0, 0);
  return pixelsOf(ctx);
}

/** How far the files' pixels are from the picture's, as a mean and at most. */
function distance(a: Uint8ClampedArray, b: Uint8ClampedArray): { mean: number; most: number } {
  expect(a.length).toBe(b.length);
  const differences = a.map((value, at) => Math.abs(value - b[at]!));
  return { mean: differences.reduce((sum, one) => sum + one, 0) / a.length, most: differences.reduce((most, one) => Math.max(most, one), 0) };
}

it.each([[1, 1], [8, 8], [45, 300], [701, 403]])("thin red strokes on blue keep their colour in a picture of %i × %i", async (width, height) => {
  const [picture, ctx] = canvasOf(width, height);
  ctx.fillStyle = "#0000c0";
  ctx.fillRect(0, 0, width, height);
  ctx.strokeStyle = "#ff0000";
  for (let x = 3; x < width; x += 9) ctx.strokeRect(x + 0.5, 2.5, 4, height);
  const drawn = pixelsOf(ctx);
  expect(distance(await read((await jpegOf(picture, 0.92))!), drawn).mean).toBeLessThan(5);
});

it("a picture of noise and plain parts is the same as in the browser's best files, which have all colours, too", async () => {
  const [picture, ctx] = canvasOf(500, 600);
  const noise = ctx.createImageData(500, 600);
  let seed = 7;
  noise.data.forEach((_, at) => {
    seed = (seed * 16807) % 2147483647;
    noise.data[at] = at % 4 === 3 ? 255 : at < 600_000 ? seed % 256 : at % 4 ? 250 : 30;
  });
  ctx.putImageData(noise, 0, 0);
  const browsers = await new Promise<Blob | null>((done) => picture.toBlob(done, "image/jpeg", 1));
  const own = await jpegOf(picture, 1);
  expect(distance(await read(own!), await read(browsers!)).most).toBeLessThan(10);
  expect(own!.size / browsers!.size).toBeCloseTo(1, 2);
});

it("a picture that the browser empties meanwhile is whole in its file", async () => {
  const [picture, ctx] = canvasOf(900, 900);
  ctx.fillRect(0, 0, 900, 900);
  const drawn = pixelsOf(ctx);
  const file = jpegOf(picture, 0.92);
  ctx.reset();
  expect(distance(await read((await file)!), drawn).most).toBe(0);
});

it("there is no file of an empty picture, nor of none, nor while the browser can't draw", async () => {
  const [picture] = canvasOf(900, 900);
  expect(await jpegOf(picture, 0.92)).toBeNull();
  expect(await jpegOf(canvasOf(40, 0)[0], 0.92)).toBeNull();
  const address = vi.spyOn(HTMLCanvasElement.prototype, "toDataURL").mockReturnValue("data:,");
  expect(await jpegOf(picture, 0.92)).toBeNull();
  address.mockRestore();
});

it("no symbol has a longer code than a file can hold, however rare it is", () => {
  const counts = new Uint32Array(40).fill(1);
  for (let at = 2; at < 40; at++) counts[at] = counts[at - 1]! + counts[at - 2]!;
  const { symbols, lengths } = codesFor(counts);
  expect([symbols.length, lengths.length, lengths.reduce((sum, count) => sum + count)]).toEqual([40, 16, 40]);
  expect(lengths.reduce((share, count, at) => share + count / 2 ** (at + 1), 0)).toBeLessThan(1);
});
