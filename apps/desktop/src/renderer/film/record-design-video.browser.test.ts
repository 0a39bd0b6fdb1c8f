import type { PageDesign } from "@wenucraft/bridge";
import { canvasOf } from "@wenucraft/canvas-engine";
import { ALL_FORMATS, BufferSource, Input, VideoSampleSink } from "mediabunny";
import { expect, test } from "vitest";
import { film, recordDesignVideo } from "./record-design-video";

test("a film ends with the whole page, though something on it is still on its way", async () => {
  const square = { type: "rect", left: 0, top: 0, width: 200, height: 200, strokeWidth: 0, fill: "#ff0000", zunElementType: "shape", zunAnimationOption: { startTime: 0, duration: 9 } };
  const pages = [{ page_num: 1, background: "#ffffff", elements: [square], effect: "effect1", time: 0.2 }];
  await recordDesignVideo({ width: 200, height: 200, pages } as unknown as PageDesign, { minShortSide: 0 });

  const track = await new Input({ source: new BufferSource(film()), formats: ALL_FORMATS }).getPrimaryVideoTrack();
  const last = await new VideoSampleSink(track!).getSample(1);
  const [, ctx] = canvasOf(200, 200);
  last!.draw(ctx, 0, 0);
  last!.close();
  const [red, green] = ctx.getImageData(100, 100, 1, 1).data;
  expect(red! - green!).toBeGreaterThan(200);
});
