import { type ElementOptions, isSvgUrl, NEW_TEXT, sizeSvg, svgText } from "@wenucraft/canvas-engine";
import { isField } from "../../../ui/is-field";
import { spriteFromGif } from "./gif-sprite";
import type { Editing, PageObject } from "../../editing/editing";
import { finishTyping, isBeingTyped } from "../../editing/texts";
import { loadClip, loadPicture } from "../../load-media";

export interface PagePoint {
  x: number;
  y: number;
}

interface Size {
  width: number;
  height: number;
}

interface ImageToAdd {
  url: string;
  name: string;
  mime: string;
  at: PagePoint | null;
  page: number | null;
  after: string | null;
}

/** A clip may take the engine ten seconds. */
const LANDING_MS = 12_000;

/** Texts and pictures, through the engine's own factories: they get what every such element has. */
export const adding = (editing: Editing) => ({
  async addText(text = NEW_TEXT, fontFamily?: string): Promise<void> {
    const canvas = editing.canvas() ?? (await editing.ready());
    if (!canvas) return;
    const family = fontFamily ?? editing.fonts.available()[0] ?? "Helvetica";
    editing.fonts.markAvailable(family);
    finishTyping(editing);
    const options = { left: 0, top: 0, isCenter: true, scaleX: 1, scaleY: 1, text, fontFamily: family };
    await editing.landing(editing.engine()!.elements().add("textbox", options));
    editing.changed();
  },

  /**
   * A stored picture, clip or GIF at its own size, but at most half the page; centred, or on `at`.
   * `page` is the store's key of the page that it was chosen for: read it before a file dialog opens.
   * `after` is the picture before it, of several that come together.
   * Answers the new element's id; null when no design is open.
   */
  addImage(url: string, name: string, mime: string, at: PagePoint | null = null, page = editing.store.pageKey(), after: string | null = null): Promise<string | null> {
    return placeImage(editing, { url, name, mime, at, page, after });
  },

  /** Whoever chooses a file to add is done with the text that was open: the next keys are for what comes. */
  leaveText: (): void => finishTyping(editing),

  /** Where on the page a point of the screen lies. */
  pagePoint(clientX: number, clientY: number): PagePoint | null {
    const canvas = editing.canvas();
    if (!canvas) return null;
    const { left, top } = canvas.upperCanvasEl.getBoundingClientRect();
    const [zoom, , , , panX, panY] = canvas.viewportTransform;
    return { x: (clientX - left - panX) / zoom, y: (clientY - top - panY) / zoom };
  },
});

async function placeImage(editing: Editing, { url, name, mime, at, page, after }: ImageToAdd): Promise<string | null> {
  if (page === null) return null;
  const size = await naturalSize(url, name, mime);
  const sprite = mime === "image/gif" ? await storeSprite(editing, url, name) : {};
  const canvas = await editing.ready(page);
  if (!canvas) return null;
  const scale = Math.min(1, canvas.zun_canvas_width / 2 / size.width, canvas.zun_canvas_height / 2 / size.height);
  const options = { src: url, left: 0, top: 0, isCenter: true, centre: at ?? undefined, ...size, scaleX: scale, scaleY: scale, zunName: name, zunMineType: mime, ...sprite };
  return land(editing, page, after, options);
}

/** Puts a picture on the page once it has loaded. It is a step of its own, also between letters that are typed meanwhile. */
function land(editing: Editing, page: number, after: string | null, options: ElementOptions): Promise<string | null> {
  return new Promise((resolve, reject) => {
    const limit = AbortSignal.timeout(LANDING_MS);
    limit.onabort = () => reject(new Error(`could not load ${options.zunName}`));
    const arrive = async (put: (isSelected: boolean) => PageObject) => {
      await editing.ready(page);
      if (limit.aborted) return;
      editing.finishStep();
      // Whoever has begun to type or drag meanwhile, or has chosen another element, goes on with it.
      const active = editing.active();
      const isBusy = isBeingTyped(active) || isField(document.activeElement) || Boolean(editing.canvas()?._currentTransform);
      const picture = put(!isBusy && (!after || active?.id === after));
      editing.changed();
      resolve(picture.id ?? null);
    };
    editing.engine()!.elements().add("image", { ...options, arrive: (put) => void arrive(put).catch(reject) }).catch(reject);
  });
}

async function naturalSize(url: string, name: string, mime: string): Promise<Size> {
  if (mime === "image/svg+xml" || isSvgUrl(url)) {
    const text = await svgText(url);
    const size = text && sizeSvg(text);
    if (size) return size;
  }
  if (mime.startsWith("video/")) {
    const { videoWidth, videoHeight } = await loadClip(url, name);
    return { width: videoWidth, height: videoHeight };
  }
  const { naturalWidth, naturalHeight } = await loadPicture(url, name);
  return { width: naturalWidth, height: naturalHeight };
}

/** Stores the GIF's frames side by side, so that it can play in a video; without them it is a still picture. */
async function storeSprite({ platform, store }: Editing, url: string, name: string): Promise<{ spriteSrc?: string; frameTime?: number }> {
  const design = store.document();
  if (!platform.storeSprite || !design) return {};
  try {
    const sheet = await spriteFromGif(url);
    if (!sheet) return {};
    const { url: spriteSrc } = await platform.storeSprite(design.id, sheet.bytes, `${name}.sprite.png`);
    return { spriteSrc, frameTime: sheet.frameTime };
  } catch {
    return {};
  }
}
