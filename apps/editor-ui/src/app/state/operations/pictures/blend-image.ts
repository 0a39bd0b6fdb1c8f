import { model, mongoObjectId } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../editing/editing";
import { numberOf, writeZun } from "../../editing/element-styles";
import { holdOnto } from "../../editing/hold";
import { type CropRect, shownPart, type Size } from "./cropping";
import { isBlend, withBlend } from "./filter-order";
import { type Choice, fileSize, isImage } from "./picture";

/** "multiply" lays the second picture over the first like a texture; "mask" shows the first where the second is opaque. */
type BlendImageMode = "multiply" | "mask";

export interface BlendImageSummary {
  on: boolean;
  mode: BlendImageMode;
  /** 1 covers the picture along its shorter side. */
  scale: number;
  /** From the corner of what is seen of the picture, in the blended picture's own pixels. */
  left: number;
  top: number;
  /** How far it can be moved either way: by the picture's own size, and until it is out of sight. */
  width: number;
  height: number;
}

type BlendImage = InstanceType<typeof model.filters.BlendImage>;

const blendOf = ({ filters = [] }: model.FabricImage) => filters.find((filter): filter is BlendImage => isBlend(filter) && Boolean((filter as BlendImage).image));

export function readBlendImage(picture: model.FabricImage): BlendImageSummary {
  const blend = blendOf(picture);
  const scale = numberOf(picture.zunStyles?.["blendImageScale"]) ?? 1;
  const image = blend?.image;
  const seen = image && seenIn(picture, image);
  return {
    on: Boolean(blend),
    mode: blend?.mode === "mask" ? "mask" : "multiply",
    scale: scale > 0 ? scale : 1,
    left: seen ? Math.round(image.left - seen.x) : 0,
    top: seen ? Math.round(image.top - seen.y) : 0,
    width: Math.round(Math.max(picture.width, image?.width ?? 0, seen?.width ?? 0)),
    height: Math.round(Math.max(picture.height, image?.height ?? 0, seen?.height ?? 0)),
  };
}

export const blendedPictures = (editing: Editing) => {
  const active = () => {
    const object: PageObject | null = editing.active();
    return isImage(object) ? object : null;
  };

  return {
    /** Blends a second picture into the one that is selected now, in place of an earlier one. False when none was chosen. */
    async setBlendImage(choice: Choice, mode?: BlendImageMode): Promise<boolean> {
      const selected = active();
      if (!selected) return false;
      const again = holdOnto(editing, selected);
      const chosen = await choice;
      if (!chosen) return false;
      const image = await model.FabricImage.fromURL(chosen.url, { crossOrigin: "anonymous" }).catch(() => null);
      if (!image?.width) throw new Error("could not load the image");
      const picture = await again();
      if (!isImage(picture)) return false;
      const wanted = mode ?? readBlendImage(picture).mode;
      editing.change([picture], () => {
        image.set({ id: mongoObjectId(), ...blendFit(picture, image, 1) });
        picture.filters = withBlend(picture.filters, new model.filters.BlendImage({ image, mode: wanted, alpha: 1 }));
        picture.applyFilters();
        writeZun(picture, { blendImageChecked: true, blendImageMode: wanted, blendImageUrl: chosen.url, blendImageScale: 1 });
      });
      return true;
    },

    setBlendOptions({ mode, scale, left, top }: Partial<Pick<BlendImageSummary, "mode" | "scale" | "left" | "top">>, commit = true): void {
      const picture = active();
      const blend = picture && blendOf(picture);
      if (!blend) return;
      editing.change([picture], () => {
        if (mode) blend.mode = mode;
        const { image } = blend;
        const before = seenIn(picture, image);
        if (scale !== undefined) {
          const { scaleX, scaleY } = blendFit(picture, image, scale);
          image.set({ scaleX, scaleY });
        }
        const now = seenIn(picture, image);
        image.set({ left: now.x + (left ?? image.left - before.x), top: now.y + (top ?? image.top - before.y) });
        picture.applyFilters();
        writeZun(picture, { blendImageMode: blend.mode, ...(scale !== undefined && { blendImageScale: scale }) });
      }, commit);
    },

    removeBlendImage(): void {
      const picture = active();
      if (!picture) return;
      editing.change([picture], () => {
        picture.filters = picture.filters.filter((filter) => !isBlend(filter));
        picture.applyFilters();
        writeZun(picture, { blendImageChecked: false, blendImageUrl: "" });
      });
    },
  };
};

/** Where a blended picture covers what is seen of a picture along its shorter side, in the middle. */
export function blendFit(picture: model.FabricImage, { width, height }: Size, scale: number) {
  const file = fileSize(picture) ?? picture;
  const part = shownPart(picture, file);
  const isWide = part.height < part.width;
  const proportion = (width * part.height) / (height * part.width);
  const scaleX = (isWide ? scale * proportion : scale) * (part.width / file.width);
  const scaleY = (isWide ? scale : scale / proportion) * (part.height / file.height);
  const seen = seenIn(picture, { width, height, scaleX, scaleY });
  return { scaleX, scaleY, left: seen.x + (seen.width - width) / 2, top: seen.y + (seen.height - height) / 2 };
}

/** What is seen of a picture, in the pixels of the one blended into it: the filter counts those from the corner of the whole file. */
function seenIn(picture: model.FabricImage, { width, height, scaleX, scaleY }: Size & { scaleX: number; scaleY: number }): CropRect {
  const file = fileSize(picture) ?? picture;
  const part = shownPart(picture, file);
  const [x, y] = [width / scaleX / file.width, height / scaleY / file.height];
  return { x: part.x * x, y: part.y * y, width: part.width * x, height: part.height * y };
}

/** After a picture has another file, whose sides may be in another proportion. */
export function refitBlend(picture: model.FabricImage): void {
  const blend = blendOf(picture);
  if (!blend) return;
  blend.image.set(blendFit(picture, blend.image, readBlendImage(picture).scale));
  picture.applyFilters();
}
