import { expect, test } from "vitest";
import { spreadFrames } from "./gif-sprite";

test("a GIF that is too long for a sheet keeps frames from all over its length", () => {
  const frames = spreadFrames(300, 100);
  expect(frames).toHaveLength(163);
  expect([frames[0], frames[1], frames[81], frames.at(-1)]).toEqual([0, 2, 149, 298]);
  expect(spreadFrames(3, 20_000)).toEqual([0]);
  expect(spreadFrames(3, 4)).toEqual([0, 1, 2]);
});
