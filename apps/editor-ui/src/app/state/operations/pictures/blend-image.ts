import { model, mongoObjectId } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../editing/editing";
import { numberOf, writeZun } from "../../editing/element-styles";
import { holdOnto } from "../../editing/hold";
import { isBlend, withBlend } from "./filter-order";
import { type Choice, fileSize, isPicture } from "./picture";

/** "multiply" lays the second picture over the first like a texture; "mask" shows the first where the second is opaque. */
export type BlendImageMode = "multiply" | "mask";

export interface BlendImageSummary {
  on: boolean;
  mode: BlendImageMode;
  /** 1 covers the picture along its shorter side. */
  scale: number;
  /** In the blended picture's own pixels. */
  left: number;
  top: number;
  /** The picture's own size, in which it can be moved. */
  width: number;
  height: number;
}

type BlendImage = InstanceType<typeof model.filters.BlendImage>;

const blendOf = ({ filters = [] }: model.FabricImage) => filters.find((filter): filter is BlendImage => isBlend(filter) && Boolean((filter as BlendImage).image));

export function readBlendImage(picture: model.FabricImage): BlendImageSummary {
  const blend = blendOf(picture);
  const scale = numberOf(picture.zunStyles?.["blendImageScale"]) ?? 1;
  return {
    on: Boolean(blend),
    mode: blend?.mode === "mask" ? "mask" : "multiply",
    scale: scale > 0 ? scale : 1,
    left: Math.round(blend?.image.left ?? 0),
    top: Math.round(blend?.image.top ?? 0),
    width: Math.round(picture.width),
    height: Math.round(picture.height),
  };
}

export const blendedPictures = (editing: Editing) => {
  const active = () => {
    const object: PageObject | null = editing.active();
    return isPicture(object) ? object : null;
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
      if (!isPicture(picture)) return false;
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
        if (scale !== undefined) {
          const { scaleX, scaleY } = blendFit(picture, blend.image, scale);
          blend.image.set({ scaleX, scaleY });
        }
        if (left !== undefined) blend.image.set({ left });
        if (top !== undefined) blend.image.set({ top });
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

/**
 * Where a blended picture covers what is seen of a picture along its shorter side, in the middle.
 * The filter counts in shares of the whole file, so a crop is reckoned in.
 */
export function blendFit(picture: model.FabricImage, image: model.FabricImage, scale: number) {
  const file = fileSize(picture) ?? picture;
  const seen = { width: Math.min(picture.width, file.width), height: Math.min(picture.height, file.height) };
  const isWide = seen.height < seen.width;
  const x = isWide ? (scale * image.width * seen.height) / (image.height * seen.width) : scale;
  const y = isWide ? scale : (scale * image.height * seen.width) / (image.width * seen.height);
  return {
    scaleX: (x * seen.width) / file.width,
    scaleY: (y * seen.height) / file.height,
    left: (image.width / x) * (1 / 2 + picture.cropX / seen.width) - image.width / 2,
    top: (image.height / y) * (1 / 2 + picture.cropY / seen.height) - image.height / 2,
  };
}

/** After a picture has another file, whose sides may be in another proportion. */
export function refitBlend(picture: model.FabricImage): void {
  const blend = blendOf(picture);
  if (!blend) return;
  blend.image.set(blendFit(picture, blend.image, readBlendImage(picture).scale));
  picture.applyFilters();
}
