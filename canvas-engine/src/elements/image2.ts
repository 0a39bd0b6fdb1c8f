/*
 * Loads a picture or a clip, gives it the document's fields and puts it on the canvas. `add` only
 * starts this and returns; both paths run inside `whileLoading`, which frames them with the
 * loading state and turns failures into a warning, and both end in `placePicture`. CanvasService
 * tells that last step whether a frame is waiting for the picture.
 */
import { FabricImage } from "../model";
import { CanvasHelper } from "../loading/canvas-helper";
import { mongoObjectId } from "../util/element-id";
import { CanvasService } from "./canvas-service";
import { Element2, type ElementOptions } from "./element2";

/** Where a new clip stands still, in seconds: its very first frame is often empty. */
const CLIP_START = 0.1;

/** Pictures, clips and animated pictures. */
export class Image2 extends Element2 {
  /** Answers before the picture is there: the canvas's next "object:added" brings it. */
  async add(options: ElementOptions): Promise<void> {
    if (!options.zunMineType) throw new Error("A picture needs the type of its file.");
    // The promise is dropped on purpose: later failures end in `whileLoading`, so a caller sees
    // only the error for a missing type.
    void (options.zunMineType.includes("video") ? this.addVideo(options) : this.addPicture(options));
  }

  private async addPicture(options: ElementOptions): Promise<void> {
    await this.whileLoading(async () => {
      const picture = await FabricImage.fromURL(options.src!, { crossOrigin: "anonymous" });
      // The measured size comes first, so it stands only where the options have no width or height
      // of their own.
      picture.set(pictureRecord({ width: picture.width, height: picture.height, ...options }));
      this.placePicture(picture, options);
    });
  }

  async addVideo(options: ElementOptions): Promise<void> {
    await this.whileLoading(async () => {
      const record = pictureRecord(options);
      const { src, width, height } = options;
      // The fragment asks the browser to open the clip at that time: "a.mp4" becomes
      // "a.mp4#t=0.1". The bare address is what `videoSrc` keeps.
      const url = `${src}#t=${CLIP_START}`;
      const video = await CanvasHelper.getVideoElement({ id: record.id, url, width, height, currentTime: CLIP_START });
      const clip = new FabricImage(video);
      clip.set({ ...record, videoSrc: src, zunCurrentTime: CLIP_START, zunMineType: "video/mp4" });
      this.placePicture(clip, options);
    });
  }

  private placePicture(picture: FabricImage, options: ElementOptions) {
    const put = (isSelected: boolean) => {
      this.place(picture, options, isSelected);
      // The flag must be read before it is cleared below. It holds for one placement, and the next
      // picture announces its change again.
      if (!CanvasService.getOption("puttingImageIntoFrame")) this.canvas.zunDataChanged();
      CanvasService.setOption("puttingImageIntoFrameItem", picture);
      CanvasService.setOption("puttingImageIntoFrame", false);
      return picture;
    };
    // If the caller keeps `put` for later, the loading state ends before the picture is on the
    // page.
    if (options.arrive) options.arrive(put);
    else put(true);
  }

  private async whileLoading(add: () => Promise<void>) {
    this.canvas.setLoading(true);
    try {
      await add();
    } catch (reason) {
      console.warn("picture not added, it did not load:", reason);
    } finally {
      this.canvas.setLoading(false);
    }
  }
}

/**
 * Copies only the named fields, so placing options such as `isCenter` stay out of the record, and
 * makes a new id on each call. For a GIF, a frame time of 0 also becomes 30; for other types the
 * spread of false adds nothing.
 */
function pictureRecord(options: ElementOptions) {
  const { left, top, width, height, scaleX, scaleY, zunElementId, zunName, zunMineType, zunColors } = options;
  return {
    id: mongoObjectId(),
    ...{ left, top, width, height, scaleX, scaleY, zunElementId, zunName, zunMineType, zunColors },
    zunElementType: "image",
    zunElementType2: options.zunElementType2 ?? null,
    zunStyles: {},
    zunReviewSrc: options.review_src,
    zunIsWatermark: globalThis.imageIsWatermark ?? false,
    zunSelectionControl: "turn_off_middle_point",
    canRemoveBg: options.canRemoveBg ?? false,
    perPixelTargetFind: true,
    strokeWidth: 0,
    ...(zunMineType === "image/gif" && { spriteSrc: options.spriteSrc ?? null, zunFrameTime: options.frameTime || 30 }),
  };
}
