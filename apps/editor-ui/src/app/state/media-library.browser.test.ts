import { Injector, runInInjectionContext } from "@angular/core";
import type { AddedAudio } from "@wenucraft/bridge";
import { afterEach, describe, expect, test, vi } from "vitest";
import { CanvasBridge } from "./canvas-bridge";
import { DesignStore } from "./design-store";
import { MediaLibrary } from "./media-library";
import { PLATFORM_BRIDGE, type PlatformBridge } from "./platform-bridge";
import { testDesign } from "./test-design";
import { openDesign, shape } from "./testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

const picture = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="80" height="60"/>')}`;
const screenshot = { bytes: new Uint8Array([1]), ext: "png" as const, width: 80, height: 60 };
const stored = { ref: "r", url: picture, shared: false };

/** A second of silence, as a WAV file. */
function silence(): string {
  const bytes = new Uint8Array(44 + 8000).fill(128, 44);
  const view = new DataView(bytes.buffer);
  const text = (at: number, letters: string) => [...letters].forEach((letter, index) => view.setUint8(at + index, letter.charCodeAt(0)));
  text(0, "RIFF");
  view.setUint32(4, bytes.length - 8, true);
  text(8, "WAVEfmt ");
  [16, 0x0001_0001, 8000, 8000, 0x0008_0001].forEach((value, index) => view.setUint32(16 + index * 4, value, true));
  text(36, "data");
  view.setUint32(40, 8000, true);
  return URL.createObjectURL(new Blob([bytes], { type: "audio/wav" }));
}

describe("media", () => {
  let open: Open;
  afterEach(() => open.close());

  async function openMedia(platform: Partial<PlatformBridge>): Promise<MediaLibrary> {
    open = await openDesign([{ elements: [shape("a")] }], platform);
    const providers = [
      { provide: PLATFORM_BRIDGE, useValue: platform },
      { provide: CanvasBridge, useValue: open.bridge },
      { provide: DesignStore, useValue: open.store },
    ];
    return runInInjectionContext(Injector.create({ providers }), () => new MediaLibrary());
  }

  test("a picture on the system's clipboard wins over a copied element", async () => {
    const clipboardImage = vi.fn<() => Promise<typeof screenshot | null>>(async () => screenshot);
    const media = await openMedia({ clipboardImage, addAssetBytes: async () => stored });
    open.bridge.selectLayer("a");
    open.bridge.copy();
    await media.paste();
    expect(open.bridge.selection()).toMatchObject({ type: "image", zunType: "image" });
    expect([media.note(), media.error(), media.busy()]).toEqual(["Pasted a 80 × 60 picture", null, false]);
    clipboardImage.mockRejectedValueOnce(new Error("no display"));
    await media.paste();
    expect(open.bridge.selection()).toMatchObject({ type: "rect", left: 60 });
  });

  test.each([
    ["a picture", screenshot],
    ["an element", null],
  ])("undo right after %s was pasted takes back the paste, and not the step before", async (_what, copied) => {
    const media = await openMedia({ clipboardImage: async () => copied, addAssetBytes: async () => stored });
    open.bridge.selectLayer("a");
    open.bridge.copy();
    open.bridge.apply({ left: 70 });
    await Promise.all([media.paste(), open.bridge.undo()]);
    expect(open.canvas.getObjects().map(({ id, left }) => [id, left])).toEqual([["a", 70]]);
    expect(open.bridge.canRedo()).toBe(true);
  });

  test("a picture that arrives after the design has changed is dropped, and that is said", async () => {
    const media = await openMedia({
      clipboardImage: async () => screenshot,
      async addAssetBytes() {
        open.store.open(testDesign({ pages: [{}] }));
        return stored;
      },
    });
    await media.paste();
    expect(media.error()).toBe("Could not paste that picture: the page it was meant for is no longer open");
    expect(open.canvas.size()).toBe(1);
  });

  test("a soundtrack is kept with its length", async () => {
    const url = silence();
    const addAudio = vi.fn<() => Promise<AddedAudio | null>>(async () => null);
    const media = await openMedia({ addAudio });
    await media.chooseMusic();
    expect([media.music(), open.bridge.dirty(), media.note()]).toEqual([null, false, ""]);
    addAudio.mockResolvedValueOnce({ url, name: "Waltz", mime: "audio/wav", bytes: 1, shared: false });
    await media.chooseMusic();
    expect(media.music()).toEqual({ url, name: "Waltz", mime_type: "audio/wav", total_time: 1 });
    expect([media.musicLength(), media.note(), open.bridge.dirty()]).toEqual(["0:01", "Soundtrack: Waltz", true]);
    await media.useMusic({ url: "data:audio/mpeg,", name: null, mime: "", ext: "mp3" });
    expect(media.music()).toEqual({ url: "data:audio/mpeg,", name: "Track.mp3", mime_type: "audio/mpeg" });
    media.removeMusic();
    expect([media.music(), media.musicLength()]).toEqual([null, ""]);
  });
});
