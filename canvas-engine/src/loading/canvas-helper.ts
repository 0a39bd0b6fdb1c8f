import { Sprite } from "../lib/sprite/sprite";
import { type ElementRecord, type FabricObject, type ImageSource, pictures, reviveObject, revivePicture, type StaticCanvas } from "../model";
import { isFireFox, isSafari, loadVideo, type VideoRequest } from "../util/video";

/** What a design stores of a page's canvas. */
export interface PageContent {
  objects: ElementRecord[];
  background?: string | object | null;
  backgroundImage?: ElementRecord | null;
}

/** Puts stored pages onto a canvas. */
export const CanvasHelper = {
  isFireFox,
  isSafari,
  getVideoElement: (video: VideoRequest): Promise<HTMLVideoElement> => loadVideo(video),
  loadSprite,

  /**
   * Replaces what is on the canvas by the records, in their order.
   * Animated pictures become sprites only where a timeline plays; elsewhere they stand still.
   * There `openClip` brings what a clip is drawn from, too.
   */
  async loadFromJSONWithVideos(
    canvas: StaticCanvas,
    json: PageContent,
    isReplaceSpriteSrc = false,
    openClip?: (record: ElementRecord) => Promise<ImageSource>,
  ): Promise<true> {
    const plain: ElementRecord[] = [];
    const later: { index: number; object: Promise<FabricObject> }[] = [];
    json.objects.forEach((record, index) => {
      const isSprite = isReplaceSpriteSrc && record.zunMineType === "image/gif" && record.spriteSrc;
      if (isSprite) later.push({ index, object: loadSprite(record) });
      // A clip may take its time; the rest of the page is there meanwhile.
      else if (record.videoSrc) later.push({ index, object: openClip ? revivePicture(openClip(record), structuredClone(record)) : reviveObject(structuredClone(record)) });
      else plain.push(record);
    });
    // As text, so that the objects share nothing with the caller's records.
    await canvas.loadFromJSON(JSON.stringify({ ...json, objects: plain }));
    canvas.renderAll();
    for (const { index, object } of later) canvas.insertAt(index, await object);
    return true;
  },
};

/** An animated picture that plays its strip of frames; without its strip it stands still. */
async function loadSprite(record: ElementRecord): Promise<FabricObject> {
  try {
    const strip = await pictures.load(record.spriteSrc!, { crossOrigin: "anonymous" });
    const frame = { ...(await frameSizeOf(record)), frameTime: record.zunFrameTime };
    const sprite = await revivePicture(strip, { ...structuredClone(record), ...frame, filters: [] }, {}, Sprite);
    // The element is stored as the picture that it is.
    sprite.reportedKind = record.type;
    return sprite;
  } catch (reason) {
    console.warn("animated picture stands still, its frames did not load:", reason);
    return reviveObject(structuredClone(record));
  }
}

/** A frame is as large as the picture's own file; the element is smaller once it was cropped. */
async function frameSizeOf({ src = "", width, height }: ElementRecord) {
  const still = await pictures.load(src).catch(() => undefined);
  return { spriteWidth: still?.naturalWidth || width, spriteHeight: still?.naturalHeight || height };
}
