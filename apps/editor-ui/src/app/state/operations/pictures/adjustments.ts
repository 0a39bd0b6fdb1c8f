import { ImageStroke, model } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../editing/editing";
import { numberOf, writeZun } from "../../editing/element-styles";
import { type BlendImageSummary, readBlendImage } from "./blend-image";
import { type Filter, isBlend, isKept } from "./filter-order";
import { isImage } from "./picture";

/** How a picture is filtered, in the filters' own values. */
export interface AdjustmentsSummary {
  /** From -1 to 1, as `hue`, of which 1 is half a turn. */
  brightness: number;
  contrast: number;
  saturation: number;
  hue: number;
  /** From 0 to 1. */
  blur: number;
  sepia: boolean;
  /** A colour over the picture. */
  tint: { on: boolean; color: string; mode: string; alpha: number };
  /** A line around the opaque pixels, in pixels of the file. */
  outline: { on: boolean; color: string; width: number };
  blend: BlendImageSummary;
  /** Kinds of filters that came with the design and can't be set here. */
  other: string[];
}

export type AdjustmentsPatch = Partial<Omit<AdjustmentsSummary, "tint" | "outline" | "blend" | "other">> & {
  tint?: Partial<AdjustmentsSummary["tint"]>;
  outline?: Partial<AdjustmentsSummary["outline"]>;
};

export function readAdjustments(object: PageObject): AdjustmentsSummary | null {
  if (!isImage(object)) return null;
  const { filters = [] } = object;
  const zun = object.zunStyles ?? {};
  const find = (type: string) => filters.find((filter) => filter?.type === type) as (Filter & Record<string, unknown>) | undefined;
  const value = (type: string, key: string) => numberOf(find(type)?.[key]) ?? 0;
  const tint = find("BlendColor");
  const outline = find("ImageStroke");
  return {
    brightness: value("Brightness", "brightness"),
    contrast: value("Contrast", "contrast"),
    saturation: value("Saturation", "saturation"),
    hue: value("HueRotation", "rotation"),
    blur: value("Blur", "blur"),
    sepia: Boolean(find("Sepia")),
    tint: {
      on: Boolean(tint),
      color: textOf(tint?.["color"], zun["blendColorColor"]) ?? "#f44afe",
      mode: textOf(tint?.["mode"], zun["blendColorMode"]) ?? "tint",
      alpha: numberOf(tint?.["alpha"], zun["blendColorAlpha"]) ?? 0.5,
    },
    outline: {
      on: Boolean(outline),
      color: textOf(outline?.["stroke"], zun["imageStrokeStroke"]) ?? "#ffffff",
      width: numberOf(outline?.["strokeWidth"], zun["imageStrokeStrokeWidth"]) ?? 10,
    },
    blend: readBlendImage(object),
    other: filters.filter((filter) => isKept(filter) && !isBlend(filter)).map(({ type }) => type),
  };
}

const textOf = (...values: unknown[]) => values.find((value): value is string => typeof value === "string" && value !== "");

export const adjustments = (editing: Editing) => ({
  setAdjustments({ tint, outline, ...plain }: AdjustmentsPatch, commit = true): void {
    const picture = editing.active();
    const now = picture && readAdjustments(picture);
    if (!now) return;
    const wanted = { ...now, ...plain, tint: { ...now.tint, ...tint }, outline: { ...now.outline, ...outline } };
    editing.change([picture], () => adjust(picture as model.FabricImage, wanted), commit);
  },

  /** Takes off all that can be set here but the blended picture; colours, modes and widths are remembered. */
  resetAdjustments(): void {
    const picture = editing.active();
    const now = picture && readAdjustments(picture);
    if (!now) return;
    const off = { brightness: 0, contrast: 0, saturation: 0, hue: 0, blur: 0, sepia: false };
    editing.change([picture], () =>
      adjust(picture as model.FabricImage, { ...now, ...off, tint: { ...now.tint, on: false }, outline: { ...now.outline, on: false } }));
  },
});

/** Makes the picture's filters anew, always in one order: the result would else hang on which was set first. */
export function adjust(picture: model.FabricImage, a: Omit<AdjustmentsSummary, "blend" | "other">): void {
  const { Brightness, Contrast, Saturation, HueRotation, Sepia, Blur, BlendColor } = model.filters;
  const hasOutline = a.outline.on && a.outline.width > 0;
  const chain: (Filter | false)[] = [
    a.brightness !== 0 && new Brightness({ brightness: a.brightness }),
    a.contrast !== 0 && new Contrast({ contrast: a.contrast }),
    a.saturation !== 0 && new Saturation({ saturation: a.saturation }),
    a.hue !== 0 && new HueRotation({ rotation: a.hue }),
    a.sepia && new Sepia(),
    a.blur !== 0 && new Blur({ blur: a.blur }),
    ...picture.filters.filter(isKept),
    a.tint.on && new BlendColor({ color: a.tint.color, mode: a.tint.mode as "tint", alpha: a.tint.alpha }),
    hasOutline && new ImageStroke({ stroke: a.outline.color, strokeWidth: a.outline.width }),
  ];
  picture.filters = chain.filter((filter) => filter !== false);
  picture.applyFilters();
  writeZun(picture, {
    ...checked("brightness", a.brightness),
    ...checked("contrast", a.contrast),
    ...checked("saturation", a.saturation),
    ...checked("rotation", a.hue),
    ...checked("blur", a.blur),
    sepiaChecked: a.sepia,
    blendColorChecked: a.tint.on,
    blendColorColor: a.tint.color,
    blendColorMode: a.tint.mode,
    blendColorAlpha: a.tint.alpha,
    imageStrokeChecked: hasOutline,
    imageStrokeStroke: a.outline.color,
    imageStrokeStrokeWidth: a.outline.width,
  });
}

const checked = (name: string, value: number) => ({ [`${name}Checked`]: value !== 0, [`${name}Value`]: value });
