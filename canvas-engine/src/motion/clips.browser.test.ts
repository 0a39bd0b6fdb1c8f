import { expect, it, vi } from "vitest";
import { openVideoClip, placeInClip } from "./clips";

it.each([
  ["as long as its page holds its last picture", 3, 2.95, 3],
  ["that is a tenth shorter does so, too", 2.9, 2.81, 2.9],
  ["that fits twice does so the second time", 1.5, 2.95, 1.5],
  ["and begins again in between", 1.5, 1.5, 0.1],
  ["that is longer is cut off", 3.2, 2.95, 3.05],
  ["that is much shorter begins again", 2, 2.95, 1.05],
])("a clip %s", (_, length, second, place) => {
  expect(placeInClip(length, 0.1, second, 3).place).toBeCloseTo(place);
});

it("a clip that plays by itself doesn't run over its end, and begins again when its page does", async () => {
  const { source, showAt, stop } = await openVideoClip({ type: "image", videoSrc: new URL("../loading/fixtures/red-then-green.mp4", import.meta.url).href, zunCurrentTime: 0.1 });
  const video = source as HTMLVideoElement;
  const { duration } = video;
  const at = (second: number) => void showAt(second, duration);
  at(duration - 0.5);
  await vi.waitFor(() => expect(video.ended).toBe(true));
  at(duration - 0.2);
  at(duration - 0.01);
  expect([video.paused, video.currentTime]).toEqual([true, duration]);
  stop();
  at(0);
  expect(video.paused).toBe(false);
  stop();
});
