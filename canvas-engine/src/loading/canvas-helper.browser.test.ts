import { beforeAll, expect, it, vi } from "vitest";
import type { Sprite } from "../lib/sprite/sprite";
import { type ElementRecord, FabricImage, StaticCanvas } from "../model";
import { CanvasHelper } from "./canvas-helper";
import { registerHooks } from "../page/install";

const clip = new URL("./fixtures/red-then-green.mp4", import.meta.url).href;
const pixels = { width: 32, height: 32, strokeWidth: 0 };
const rect = { type: "rect", ...pixels, fill: "#0000ff" };
const video = { type: "image", ...pixels, id: "clip", src: "", filters: [], zunMineType: "video/mp4", videoSrc: clip, zunCurrentTime: "1.5" };
const missing = { ...video, videoSrc: "/no-such-clip.mp4" };

/** Two frames side by side: red, then green. */
const strip = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="64" height="32"><path d="M0 0h32v32h-32z" fill="red"/><path d="M32 0h32v32h-32z" fill="lime"/></svg>')}`;
const still = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="32" height="32"><path d="M0 0h32v32h-32z" fill="red"/></svg>')}`;
const gif = { type: "image", ...pixels, src: still, filters: [], zunMineType: "image/gif", spriteSrc: strip, zunFrameTime: 30 };

const pixelOf = (canvas: StaticCanvas) => {
  canvas.renderAll();
  return [...canvas.getContext().getImageData(16, 16, 1, 1).data];
};

const load = async (objects: ElementRecord[], plays = false) => {
  const canvas = new StaticCanvas(undefined, { width: 32, height: 32, enableRetinaScaling: false });
  await CanvasHelper.loadFromJSONWithVideos(canvas, { objects }, plays);
  return canvas;
};

beforeAll(registerHooks);

it("a clip shows its frame at the start time, under its mask, and is stored as it was", async () => {
  const clipPath = { type: "rect", width: 32, height: 20, strokeWidth: 0, absolutePositioned: true };
  const canvas = await load([{ ...video, clipPath }]);
  const [red, green] = pixelOf(canvas);
  expect(green - red).toBeGreaterThan(150);
  expect(canvas.getContext().getImageData(16, 30, 1, 1).data[3]).toBe(0);
  expect(canvas.item(0).toObject()).toMatchObject({ ...video, clipPath });
});

it("a clip stands at its start time where the browser lets it play by itself", async () => {
  const make = document.createElement.bind(document);
  const making = vi.spyOn(document, "createElement").mockImplementation((name: string) => {
    const element = make(name);
    if (element instanceof HTMLVideoElement) element.addEventListener("loadeddata", () => void element.play().catch(() => {}));
    return element;
  });
  const element = ((await load([{ ...video, zunCurrentTime: "0.25" }])).item(0) as FabricImage).getElement() as HTMLVideoElement;
  making.mockRestore();
  expect([element.currentTime, element.paused]).toEqual([0.25, true]);
});

it("a clip's picture is waited for where the browser is busy", async () => {
  const { VideoFrame } = globalThis;
  let missing = 50;
  vi.stubGlobal("VideoFrame", class {
    constructor(clip: HTMLVideoElement) {
      if (missing-- > 0) throw new Error("There is none yet.");
      return new VideoFrame(clip);
    }
  });
  await load([{ ...video, videoSrc: `${clip}?busy` }]);
  vi.unstubAllGlobals();
  expect(missing).toBeLessThan(0);
});

it("a clip is waited for until none has come any further for ten seconds, and drawn if it comes later still", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "performance"] });
  const givenUp = vi.fn();
  // Without a source, it neither loads nor fails.
  const silent = vi.spyOn(HTMLVideoElement.prototype, "append").mockImplementation(() => {});
  void load([{ ...video, videoSrc: `${clip}?silent` }]).then(givenUp);
  silent.mockRestore();
  await vi.advanceTimersByTimeAsync(9_000);
  await load([{ ...video, videoSrc: `${clip}?other` }]);
  await vi.advanceTimersByTimeAsync(9_000);
  expect(givenUp).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(2_000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(givenUp).toHaveBeenCalled());
  const canvas: StaticCanvas = givenUp.mock.calls[0]![0];
  const element = (canvas.item(0) as FabricImage).getElement() as HTMLVideoElement;
  element.src = `${clip}#t=1.5`;
  await vi.waitFor(() => expect(canvas.getContext().getImageData(16, 16, 1, 1).data[1]).toBeGreaterThan(150));
});

it("a clip that was played meanwhile shows its start again as soon as it is loaded anew", async () => {
  const element = ((await load([video])).item(0) as FabricImage).getElement() as HTMLVideoElement;
  element.currentTime = 0.2;
  await new Promise((resolve) => element.addEventListener("seeked", resolve, { once: true }));
  const [red, green] = pixelOf(await load([video]));
  expect(green - red).toBeGreaterThan(150);
});

it("clips and animated pictures stand where the list has them, whatever fails to load", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const standing = { ...gif, spriteSrc: "/no-such-strip.png" };
  const page = [rect, missing, gif, rect, standing, video];
  const canvas = await load(page, true);
  expect(canvas.toObject().objects).toMatchObject(page);
  expect(canvas.getObjects().map(({ constructor }) => constructor === FabricImage)).toEqual([false, true, false, false, true, true]);
});

it("an animated picture that was cropped and adjusted shows that part of each frame, adjusted", async () => {
  const canvas = await load([{ ...gif, width: 20, cropX: 8, filters: [{ type: "Invert" }] }], true);
  const sprite = canvas.item(0) as Sprite;
  expect(pixelOf(canvas)).toEqual([0, 255, 255, 255]);
  sprite.showAt(gif.zunFrameTime / 1000);
  expect(pixelOf(canvas)).toEqual([255, 0, 255, 255]);
  expect(canvas.getContext().getImageData(21, 16, 1, 1).data[3]).toBe(0);
});

it("an animated picture that is repeated shows all its tiles", async () => {
  expect(pixelOf(await load([{ ...gif, type: "imagePattern", scaleX: 0.25, scaleY: 0.25 }], true))).toEqual([255, 0, 0, 255]);
});

it("an empty clip address makes an ordinary picture", async () => {
  expect(pixelOf(await load([{ ...gif, videoSrc: "" }]))).toEqual([255, 0, 0, 255]);
});
