import { computed, signal } from "@angular/core";
import type { NewDesign } from "@wenucraft/bridge";
import { canvasSizeFor, filmSize, MAX_PICTURE_SIDE, type PrintSize } from "@wenucraft/design-format";
import { PRESETS } from "./size-presets";

/** No preset: the size was typed. */
export const CUSTOM = -1;

const wholePixels = (side: number): number => Math.max(1, Math.round(side));

/** The size of a design that is about to be made. */
export function designSize() {
  const [first] = PRESETS;
  const presetIndex = signal(0);
  const width = signal(first!.w);
  const height = signal(first!.h);
  const unit = signal(first!.unit);
  const dpi = signal(300);
  const video = signal(false);

  /** What is printed, or shown on a screen. */
  const pixels = computed(() => {
    const scale = unit() === "in" ? dpi() : 1;
    return { w: wholePixels(width() * scale), h: wholePixels(height() * scale) };
  });
  const canvas = computed(() => {
    const size = canvasSizeFor(width(), height(), unit(), dpi(), video());
    return { width: wholePixels(size.width), height: wholePixels(size.height) };
  });

  /** The canvas of a design for the screen can be smaller than what is asked for. A film has a size of its own. */
  const print = computed((): PrintSize | null => {
    if (unit() === "in") return { width: width(), height: height(), unit: "in" };
    const { w, h } = pixels();
    return !video() && canvas().width < w ? { width: w, height: h, unit: "px" } : null;
  });

  /** The pixels of its files, where a design for the screen has a smaller canvas. */
  const files = computed(() => {
    const { w, h } = pixels();
    const size = video() ? filmSize(canvas()) : { width: w, height: h };
    return unit() === "px" && size.width > canvas().width ? size : null;
  });

  return {
    presetIndex, width, height, unit, dpi, video, pixels, canvas, files,
    valid: computed(() => pixels().w <= MAX_PICTURE_SIDE && pixels().h <= MAX_PICTURE_SIDE),

    choosePreset(value: string): void {
      if (value === "custom") {
        presetIndex.set(CUSTOM);
        return;
      }
      const preset = PRESETS[Number(value)];
      if (!preset) return;
      presetIndex.set(Number(value));
      width.set(preset.w);
      height.set(preset.h);
      unit.set(preset.unit);
      video.set(preset.video === true);
      if (preset.dpi) dpi.set(preset.dpi);
    },

    setCustom(axis: "w" | "h", raw: string): void {
      const side = Number(raw);
      if (!Number.isFinite(side)) return;
      presetIndex.set(CUSTOM);
      (axis === "w" ? width : height).set(side);
    },

    /** A video has a screen's size. */
    setVideo(on: boolean): void {
      video.set(on);
      if (on && unit() === "in") {
        width.set(1080);
        height.set(1920);
        unit.set("px");
      }
      presetIndex.set(PRESETS.findIndex((preset) => preset.w === width() && preset.h === height() && preset.unit === unit() && (preset.video === true) === on));
    },

    /** What the main process makes the design from. */
    request(name: string): NewDesign {
      return {
        name: name.trim() || "Untitled design",
        ...canvas(),
        unit: "px",
        dpi: dpi(),
        ...(video() && { video: true }),
        ...(print() && { print: print() }),
      };
    },
  };
}
