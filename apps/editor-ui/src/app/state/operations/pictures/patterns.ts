import { isPattern, model, proportionOf } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../editing/editing";
import { numberOf } from "../../editing/element-styles";
import { holdOnto } from "../../editing/hold";
import { finishTyping } from "../../editing/texts";
import { isImage } from "./picture";

/** The gaps between the tiles and the shifts of every other row and column, in percent of a tile. */
interface PatternLayout {
  hSpacing: number;
  vSpacing: number;
  hOffset: number;
  /** Of the tile's width, as it is stored. */
  vOffset: number;
}

export interface PatternSummary extends PatternLayout {
  /** The element is repeated; otherwise it could be. */
  on: boolean;
  kind: "text" | "image";
  angle: number;
  /** In percent of the element's own size. */
  tileSize: number;
  /** The tile's height to its width. */
  proportion: number;
}

const FIELDS = {
  hSpacing: "imagePatternHorizontalSpacing",
  vSpacing: "imagePatternVerticalSpacing",
  hOffset: "imagePatternHorizontalOffset",
  vOffset: "imagePatternVerticalOffset",
} as const;
const KEYS = Object.keys(FIELDS) as (keyof PatternLayout)[];

export function readPattern(object: PageObject): PatternSummary | null {
  const on = isPattern(object);
  const isStill = isImage(object) && !object.videoSrc;
  if (!on && !isStill && object.type !== "textbox") return null;
  const layout = Object.fromEntries(KEYS.map((key) => [key, numberOf((object as unknown as Record<string, unknown>)[FIELDS[key]]) ?? 0]));
  return {
    ...(layout as unknown as PatternLayout),
    on,
    kind: object.type.startsWith("textbox") ? "text" : "image",
    angle: Math.round(object.angle ?? 0),
    tileSize: Math.round(Math.abs(object.scaleX || 1) * 1000) / 10,
    proportion: proportionOf(object),
  };
}

export const patterns = (editing: Editing) => {
  function changePattern(commit: boolean, work: (pattern: PageObject) => void): void {
    const pattern = editing.active();
    if (!pattern || !isPattern(pattern)) return;
    editing.change([pattern], () => {
      work(pattern);
      if (commit) pattern.reCreateObjects();
    }, commit);
  }

  return {
    /** Repeats the selected picture or text box over the page, or makes it one element again. */
    async setPattern(on: boolean): Promise<void> {
      const selected = editing.active();
      const pattern = selected && readPattern(selected);
      if (!pattern || pattern.on === on) return;
      finishTyping(editing);
      const again = holdOnto(editing, selected);
      const next = await convert(selected, pattern.kind, on);
      const old = await again();
      const canvas = editing.canvas();
      if (!old || !canvas || isPattern(old) === on) return;
      const place = canvas.getObjects().indexOf(old);
      next.set({ id: old.id, shadow: old.shadow && new model.Shadow(old.shadow.toObject()) });
      canvas.remove(old);
      canvas.insertAt(place, next);
      next.setCoords();
      editing.select([next]);
      editing.changed();
    },

    setPatternLayout(patch: Partial<PatternLayout>, commit = true): void {
      const fields = KEYS.filter((key) => patch[key] !== undefined).map((key) => [FIELDS[key], patch[key]]);
      changePattern(commit, (pattern) => pattern.set({ ...Object.fromEntries(fields), dirty: true }));
    },

    setPatternAngle(angle: number, commit = true): void {
      changePattern(commit, (pattern) => pattern.rotate(angle));
    },

    /** In percent of the element's own size; the tile keeps its proportions and its middle. */
    setPatternTileSize(percent: number, commit = true): void {
      changePattern(commit, (pattern) => {
        const centre = pattern.getCenterPoint();
        const size = Math.min(20, Math.max(0.01, percent / 100));
        const proportion = Math.abs((pattern.scaleY || 1) / (pattern.scaleX || 1));
        pattern.set({ scaleX: Math.sign(pattern.scaleX || 1) * size, scaleY: Math.sign(pattern.scaleY || 1) * size * proportion });
        pattern.setPositionByOrigin(centre, "center", "center");
      });
    },
  };
};

const convert = async (object: PageObject, kind: PatternSummary["kind"], on: boolean): Promise<PageObject> => {
  if (kind === "text") return on ? object.toTextboxPattern() : object.toTextboxFromPattern();
  return on ? object.toImagePattern() : object.toImage();
};
