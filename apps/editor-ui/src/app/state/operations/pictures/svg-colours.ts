import { fade, isSvgUrl, model, svgText } from "@wenucraft/canvas-engine";
import { hex } from "../../../ui/colour";
import type { Editing, PageObject } from "../../editing/editing";
import { numberOf, writeZun } from "../../editing/element-styles";
import { holdOnto } from "../../editing/hold";
import { isImage } from "./picture";
import { recolouredSvg, svgFileColors } from "./svg-text-colours";

/** The colours of a drawing: of a shape's parts, or of an SVG picture's file. */
export interface SvgColors {
  kind: "group" | "image";
  colors: readonly string[];
}

/** Read once for each file: a traced drawing has thousands. */
const fileColours = new Map<string, readonly string[]>();

const isSvgImage = (object: PageObject | null): object is model.FabricImage =>
  isImage(object) && (object.zunMineType === "image/svg+xml" || isSvgUrl(object.getSrc()));

export function readSvgColors(object: PageObject): SvgColors | null {
  if (object.zunElementType === "shape") return { kind: "group", colors: [...new Set(partsOf(object).flatMap((part) => [hex(part.fill), hex(part.stroke)]))].filter((colour) => colour !== null) };
  if (!isSvgImage(object)) return null;
  return { kind: "image", colors: fileColours.get(object.getSrc()) ?? (object.zunColors ?? []).map((colour) => hex(colour) ?? colour) };
}

function partsOf(object: PageObject): PageObject[] {
  return object instanceof model.Group ? object.getObjects().flatMap(partsOf) : [object];
}

/** A run of colours tried on the same parts of a shape. */
interface Trial {
  shape: PageObject;
  from: string;
  painted: { part: PageObject; key: "fill" | "stroke" }[];
}

export const svgColours = (editing: Editing) => {
  let trial: Trial | null = null;
  /** Recolourings that were begun and not finished, and what has become of each colour since. */
  let queue: Promise<unknown> = Promise.resolve();
  let waiting = 0;
  const became = new Map<string, string>();

  async function recolour(picture: model.FabricImage, again: () => Promise<PageObject | null>, from: string, to: string): Promise<boolean> {
    const design = editing.store.document();
    const text = await svgText(picture.getSrc());
    if (!design || !text || !editing.platform.addAssetBytes) return false;
    const colour = became.get(`${picture.id} ${from}`) ?? from;
    const recoloured = recolouredSvg(text, colour, to);
    const { url } = await editing.platform.addAssetBytes(design.id, new TextEncoder().encode(recoloured), "svg");
    const source = await model.pictures.load(url, { crossOrigin: "anonymous" });
    const colours = svgFileColors(recoloured);
    fileColours.set(url, colours);
    const now = await again();
    if (!isImage(now)) return true;
    editing.change([now], () => {
      const { width, height, scaleX, scaleY } = now;
      now.setElement(source);
      now.set({ width, height, scaleX, scaleY, zunMineType: "image/svg+xml", zunColors: colours.map((each) => each.toUpperCase()) });
    });
    became.set(`${picture.id} ${from}`, to);
    return true;
  }

  return {
    /** Learns the selected SVG picture's colours from its file. */
    async loadSvgImage(): Promise<void> {
      const picture = editing.active();
      if (!isSvgImage(picture)) return;
      const url = picture.getSrc();
      if (fileColours.has(url)) return;
      const text = await svgText(url);
      if (text === null) return;
      fileColours.set(url, svgFileColors(text));
      editing.refresh();
    },

    /** Gives the selected SVG picture a copy of its file in which one colour is another. False when it can't be recoloured. */
    async recolourSvg(from: string, to: string): Promise<boolean> {
      const selected = editing.active();
      const [old, wanted] = [hex(from), hex(to)];
      if (!isSvgImage(selected) || !old || !wanted) return false;
      const again = holdOnto(editing, selected);
      waiting += 1;
      const done = queue.then(async () => {
        const picture = await again();
        return isSvgImage(picture) && recolour(picture, again, old, wanted);
      });
      queue = done.catch(() => {}).finally(() => (waiting -= 1) === 0 && became.clear());
      return done;
    },

    /** Repaints what has this colour in the selected shape. While a colour is being tried, that is what had it at the start. */
    setShapeColor(from: string, to: string, commit = true): void {
      const shape = editing.active();
      const colour = hex(from);
      if (shape?.zunElementType !== "shape" || !colour) return;
      if (trial?.shape !== shape || trial.from !== colour) {
        const painted = partsOf(shape).flatMap((part) => (["fill", "stroke"] as const).filter((key) => hex(part[key]) === colour).map((key) => ({ part, key })));
        trial = { shape, from: colour, painted };
      }
      const { painted } = trial;
      if (commit) trial = null;
      editing.change([shape], () => {
        for (const { part, key } of painted) {
          const { strokeColor, strokeOpacity } = part.zunStyles ?? {};
          part.set({ [key]: key === "stroke" ? fade(to, numberOf(strokeOpacity)) : to });
          // Or its next width would bring the old colour back.
          if (key === "stroke" && strokeColor) writeZun(part, { strokeColor: to });
        }
        shape.set({ dirty: true });
      }, commit);
    },
  };
};
