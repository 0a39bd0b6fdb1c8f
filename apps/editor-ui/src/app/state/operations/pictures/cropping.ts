import { model } from "@wenucraft/canvas-engine";
import type { Editing } from "../../editing/editing";
import { fileSize, isImage } from "./picture";

/** A part of a picture, in the pixels of its file; fractions are allowed. */
export interface CropRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface CropInfo extends CropRect {
  url: string;
  fullWidth: number;
  fullHeight: number;
}

export const cropping = (editing: Editing) => ({
  /** The part that the selected picture shows; null for anything but a still picture. */
  cropInfo(): CropInfo | null {
    const picture = editing.active();
    const file = isImage(picture) && !picture.videoSrc ? fileSize(picture) : null;
    const url = file && (picture as model.FabricImage).getSrc();
    return url ? { url, fullWidth: file.width, fullHeight: file.height, ...shownPart(picture as model.FabricImage, file) } : null;
  },

  /** Shows another part of the selected picture, without moving what is seen of it. */
  setCrop(wanted: CropRect): void {
    const picture = editing.active();
    const file = isImage(picture) && !picture.videoSrc ? fileSize(picture) : null;
    if (!file) return;
    editing.change([picture!], () => crop(picture as model.FabricImage, file, within(wanted, file)));
  },
});

export interface Size {
  width: number;
  height: number;
}

/** A side that is longer than its file shows all of it, stretched. */
const stretch = ({ width, height }: Size, file: Size) => ({
  x: width > file.width + 0.5 ? file.width / width : 1,
  y: height > file.height + 0.5 ? file.height / height : 1,
});

export function shownPart(picture: model.FabricImage, file: Size): CropRect {
  const { x, y } = stretch(picture, file);
  return { x: picture.cropX * x, y: picture.cropY * y, width: picture.width * x, height: picture.height * y };
}

function within({ x, y, width, height }: CropRect, file: Size): CropRect {
  const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);
  const left = clamp(x, 0, file.width - 1);
  const top = clamp(y, 0, file.height - 1);
  return { x: left, y: top, width: clamp(width, 1, file.width - left), height: clamp(height, 1, file.height - top) };
}

function crop(picture: model.FabricImage, file: Size, { x, y, width, height }: CropRect): void {
  const before = shownPart(picture, file);
  const unit = stretch(picture, file);
  const fromCentre = new model.Point(
    (x + width / 2 - before.x - before.width / 2) / unit.x,
    (y + height / 2 - before.y - before.height / 2) / unit.y,
  );
  const centre = fromCentre.transform(picture.calcTransformMatrix());
  picture.set({ cropX: x, cropY: y, width, height, scaleX: picture.scaleX / unit.x, scaleY: picture.scaleY / unit.y });
  picture.setPositionByOrigin(centre, "center", "center");
}
