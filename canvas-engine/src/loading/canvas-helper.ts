import { Sprite } from "../lib/sprite/sprite";
import { type Abortable, type ElementRecord, FabricImage, type FabricObject, type ImageSource, pictures, reviveObject, revivePicture, type StaticCanvas } from "../model";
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
  async loadFromJSONWithVideos(canvas: StaticCanvas, json: PageContent, isReplaceSpriteSrc = false, openClip?: OpenSource): Promise<true> {
    const options: Abortable = isReplaceSpriteSrc ? { animate: (record) => animate(record, openClip) } : {};
    const plain: ElementRecord[] = [];
    const clips: { index: number; object: Promise<FabricObject> }[] = [];
    json.objects.forEach((record, index) => {
      // A clip may take its time; the rest of the page is there meanwhile.
      if (record.videoSrc) clips.push({ index, object: reviveObject(structuredClone(record), options) });
      else plain.push(record);
    });
    // As text, so that the objects share nothing with the caller's records.
    await canvas.loadFromJSON(JSON.stringify({ ...json, objects: plain }), undefined, options);
    canvas.renderAll();
    for (const { index, object } of clips) {
      const clip = await object;
      canvas.insertAt(index, clip);
      drawWhenThere(clip);
    }
    return true;
  },
};

/** On a busy computer, a clip's picture may come later than anybody waits for it. */
function drawWhenThere(clip: FabricObject): void {
  const element = clip instanceof FabricImage && clip.getElement();
  if (!(element instanceof HTMLVideoElement) || element.readyState >= element.HAVE_CURRENT_DATA) return;
  element.requestVideoFrameCallback(() => {
    clip.dirty = true;
    clip.canvas?.requestRenderAll();
    // It may have been one on the way to its start time.
    drawWhenThere(clip);
  });
}

type OpenSource = (record: ElementRecord) => Promise<ImageSource>;

function animate(record: ElementRecord, openClip?: OpenSource): Promise<FabricObject> | undefined {
  // A repeated one stands still: its tiles are drawn from one picture.
  if (record.zunMineType === "image/gif" && record.spriteSrc && record.type !== "imagePattern") return loadSprite(record);
  return record.videoSrc && openClip ? revivePicture(openClip(record), record) : undefined;
}

/** An animated picture that plays its strip of frames; without its strip it stands still. */
async function loadSprite(record: ElementRecord): Promise<FabricObject> {
  try {
    const strip = await pictures.load(record.spriteSrc!, { crossOrigin: "anonymous" });
    const frame = { ...(await frameSizeOf(record)), frameTime: record.zunFrameTime };
    const sprite = await revivePicture(strip, { ...record, ...frame }, {}, Sprite);
    // The element is stored as the picture that it is.
    sprite.reportedKind = record.type;
    return sprite;
  } catch (reason) {
    console.warn("animated picture stands still, its frames did not load:", reason);
    return reviveObject(record);
  }
}

/** A frame is as large as the picture's own file; the element is smaller once it was cropped. */
async function frameSizeOf({ src = "", width, height }: ElementRecord) {
  const still = await pictures.load(src).catch(() => undefined);
  return { spriteWidth: still?.naturalWidth || width, spriteHeight: still?.naturalHeight || height };
}
