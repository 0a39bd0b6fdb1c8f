import { model } from "@wenucraft/canvas-engine";
import type { Editing } from "../../editing/editing";
import { holdOnto } from "../../editing/hold";
import { scaleToFit } from "../arranging/boxes";
import { writeStrokes } from "../look/effects/strokes";
import { readEffects } from "../look/effects/summary";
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
  const part = partOfMask(picture);
  const { strokes } = readEffects(picture);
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
  // The same photo, saved anew elsewhere, shows the part that was chosen. It may be a pixel wider.
  const isOfOneShape = scaleToFit(picture, box) > scaleToFill(picture, box) * 0.99;
  // What fills a mask goes on filling it, and no more: by the whole box of the one before, each would be larger.
  const place = part && !isOfOneShape ? part : { ...box, centre };
  const scale = part ? scaleToFill(picture, place) : scaleToFit(picture, place);
  picture.set({ scaleX: Math.sign(picture.scaleX || 1) * scale, scaleY: Math.sign(picture.scaleY || 1) * scale });
  picture.setPositionByOrigin(place.centre, "center", "center");
  // As wide as before, in pixels of another size.
  if (picture.zunStyles?.strokeValue !== undefined) writeStrokes(picture, strokes);
  refitBlend(picture);
}

type Size = Pick<model.FabricImage, "width" | "height">;
const scaleToFill = (size: Size, frame: Size) => Math.max(frame.width / size.width, frame.height / size.height);

/** The part of its mask that a picture is for, along the picture's own sides. Several may share a mask: one that is smaller keeps to its place. */
function partOfMask(picture: model.FabricImage) {
  const mask = picture.clipPath;
  if (!mask || mask.inverted) return null;
  const turn = model.util.degreesToRadians(picture.angle);
  const [own, whole] = [picture, mask].map((object) => {
    object.setCoords();
    return model.util.makeBoundingBoxFromPoints(object.getCoords().map((corner) => corner.rotate(-turn)));
  });
  const { left, width } = own.width < whole.width ? own : whole;
  const { top, height } = own.height < whole.height ? own : whole;
  return { width, height, centre: new model.Point(left + width / 2, top + height / 2).rotate(turn) };
}
