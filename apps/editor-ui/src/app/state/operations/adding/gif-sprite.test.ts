import { expect, test } from "vitest";
import { spreadFrames } from "./gif-sprite";

const even = (count: number, delay: number) => Array<number>(count).fill(delay);

test("a GIF that is too long for a sheet keeps frames from all over its length, and lasts as long", () => {
  const { frames, frameTime, trimmed } = spreadFrames(even(300, 100), 100);
  expect(frames).toHaveLength(163);
  expect([frames[0], frames[1], frames[81], frames.at(-1)]).toEqual([0, 2, 149, 298]);
  expect([frameTime, trimmed]).toEqual([184, true]);
  expect(spreadFrames(even(3, 50), 20_000)).toEqual({ frames: [0], frameTime: 150, trimmed: true });
  expect(spreadFrames(even(3, 50), 4)).toEqual({ frames: [0, 1, 2], frameTime: 50, trimmed: false });
});

test("a frame that a GIF holds for longer does so in the sheet, too", () => {
  expect(spreadFrames([70, 60, 70, 200], 4)).toEqual({ frames: [0, 1, 2, 3, 3, 3], frameTime: 67, trimmed: false });
});
