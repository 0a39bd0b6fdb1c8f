import { expect, it } from "vitest";
import { keepBitmaps } from "./kept-bitmaps";
import { canvasOf } from "./surface";

it("of the bitmaps that are out of sight, those used last stay, up to so many pixels", () => {
  const inSight = new Set<HTMLCanvasElement>();
  const find = keepBitmaps(200, (bitmap) => inSight.has(bitmap));
  const made: string[] = [];
  const use = (...keys: string[]) => keys.map((key) => find(key, () => (made.push(key), canvasOf(10, 10)[0])));
  inSight.add(use("seen")[0]!);
  use("a", "b", "a", "c");
  expect(made.splice(0)).toEqual(["seen", "a", "b", "c"]);
  use("seen", "c", "a", "b");
  expect(made).toEqual(["b"]);
});
