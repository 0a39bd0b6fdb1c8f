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

test.each<[string, number[], { frames: number; frameTime: number; pause: number }]>([
  ["with a pause at the end", [...even(59, 50), 3000], { frames: 60, frameTime: 50, pause: 1100 }],
  ["with a pause at the start", [10_000, ...even(59, 50)], { frames: 60, frameTime: 50, pause: 1100 }],
  ["with pauses of several lengths", [...even(40, 100), 1000, ...even(10, 100), 3000], { frames: 52, frameTime: 100, pause: 2100 }],
  ["with more frames than there is room for", [...even(300, 50), 3000], { frames: 75, frameTime: 204, pause: 1428 }],
  ["of pictures that show for two seconds each", even(10, 0).flatMap(() => [2000, ...even(5, 50)]), { frames: 29, frameTime: 136, pause: 952 }],
])("where the sheet is full, a GIF %s pauses for less long before it loses frames", (_, delays, expected) => {
  const { frames, frameTime } = spreadFrames(delays, 200);
  const held = frames.filter((frame) => frame === delays.indexOf(Math.max(...delays))).length;
  expect({ frames: new Set(frames).size, frameTime, pause: held * frameTime }).toEqual(expected);
});
