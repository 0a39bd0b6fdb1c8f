import { expect, test } from "vitest";
import { type Handle, moved, resized, shaped, typed } from "./crop-frame";

const frame = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });
const full = { width: 1000, height: 1000 };

test("a shape is the largest one inside the frame, on its centre", () => {
  expect(shaped(frame(0, 0, 400, 300), 1, full)).toEqual(frame(50, 0, 300, 300));
  expect(shaped(frame(100, 100, 100, 400), 2, full)).toEqual(frame(100, 275, 100, 50));
});

test.each([
  ["x", "5000", undefined, frame(600, 0, 400, 300)],
  ["width", "0", undefined, frame(0, 0, 1, 300)],
  ["width", "", undefined, frame(0, 0, 1, 300)],
  ["width", "x", undefined, frame(0, 0, 400, 300)],
  ["height", "200", 2, frame(0, 0, 400, 200)],
  ["width", "2000", 16 / 9, frame(0, 0, 1000, 1000)],
] as const)("%s typed as “%s”", (member, text, ratio, expected) => {
  expect(typed(frame(0, 0, 400, 300), member, text, ratio, full)).toEqual(expected);
});

test.each<[Handle, number, number, number | undefined, ReturnType<typeof frame>]>([
  ["e", -900, 0, undefined, frame(200, 200, 8, 300)],
  ["w", 900, 0, undefined, frame(592, 200, 8, 300)],
  ["n", 0, 900, undefined, frame(200, 492, 400, 8)],
  ["nw", -900, -900, undefined, frame(0, 0, 600, 500)],
  ["se", 100, 0, 1, frame(200, 200, 500, 500)],
  ["nw", 100, 0, 1, frame(300, 200, 300, 300)],
  ["s", 0, 100, 2, frame(200, 200, 800, 400)],
  ["se", 700, 0, 1, frame(200, 200, 800, 800)],
])("the %s handle pulled by %d, %d with ratio %s", (handle, dx, dy, ratio, expected) => {
  expect(resized(frame(200, 200, 400, 300), handle, dx, dy, ratio, full)).toEqual(expected);
});

test("a frame stops at the picture's border with its size unchanged", () => {
  expect(moved(frame(200, 200, 400, 300), 900, -900, full)).toEqual(frame(600, 0, 400, 300));
});
