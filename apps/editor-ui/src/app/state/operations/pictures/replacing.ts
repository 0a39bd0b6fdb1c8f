import { model } from "@wenucraft/canvas-engine";
import type { Editing } from "../../editing/editing";
import { holdOnto } from "../../editing/hold";
import { scaleToFit } from "../arranging/boxes";
import { refitBlend } from "./blend-image";
import { type Choice, type ChosenPicture, isImage } from "./picture";

export const replacing = (editing: Editing) => ({
  /** Puts another picture into the box of the one that is selected now. False when nothing was replaced. */
  async replaceImage(choice: Choice): Promise<boolean> {
    const selected = editing.active();
    if (!isImage(selected)) return false;
    const again = holdOnto(editing, selected);
    const chosen = await choice;
    const source = chosen && (await model.pictures.load(chosen.url, { crossOrigin: "anonymous" }).catch(() => null));
    if (!chosen || !source?.width) return false;
    const picture = await again();
    if (!isImage(picture)) return false;
    editing.change([picture], () => exchange(picture, source, chosen));
    return true;
  },
});

/** The new picture is itself alone: nothing of the old file stays, neither its crop nor its colours, frames or film. */
function exchange(picture: model.FabricImage, source: HTMLImageElement, { name, mime }: ChosenPicture): void {
  const centre = picture.getCenterPoint();
  // Without its outline, by which it would grow each time.
  const box = { width: picture.width * Math.abs(picture.scaleX), height: picture.height * Math.abs(picture.scaleY) };
  picture.set({
    cropX: 0,
    cropY: 0,
    zunName: name,
    zunMineType: mime,
    zunColors: undefined,
    zunReviewSrc: undefined,
    spriteSrc: undefined,
    zunFrameTime: undefined,
    videoSrc: undefined,
    zunCurrentTime: undefined,
  });
  picture.setElement(source);
  // What fills a mask goes on filling it.
  const isMasked = picture.clipPath && !picture.clipPath.inverted;
  const scale = isMasked ? Math.max(box.width / picture.width, box.height / picture.height) : scaleToFit(picture, box);
  picture.set({ scaleX: Math.sign(picture.scaleX || 1) * scale, scaleY: Math.sign(picture.scaleY || 1) * scale });
  picture.setPositionByOrigin(centre, "center", "center");
  refitBlend(picture);
}
