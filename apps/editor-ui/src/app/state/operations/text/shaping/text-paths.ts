import { keepMiddle, model, type TextPathOption } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../../editing/editing";
import { numberOf, writeZun } from "../../../editing/element-styles";
import { isText, type TextObject } from "../../../editing/texts";

export interface TextPathSummary {
  on: boolean;
  shape: "circle" | "wave" | "custom";
  /** Of a circle, in percent of the page's width. */
  radius: number;
  waveWidth: number;
  waveHeight: number;
  /** Which part of the letters sits on the line. */
  align: string;
  startOffset: number;
  /** "right" has the letters the other way round. */
  side: "left" | "right";
  /** Start, middle and end of a custom line, each x and y; empty while it is straight. */
  anchors: number[];
}

const ALIGNS = ["baseline", "center", "ascender", "descender"];

export const isOnPath = (object: PageObject | null): object is model.TextPath => object instanceof model.TextPath;

export function readTextPath(object: PageObject): TextPathSummary | null {
  if (!isText(object) || (object.type !== "textbox" && !isOnPath(object))) return null;
  const { zunStyles: styles = {}, zunTextPathType: shape } = object;
  const { pathAlign, pathStartOffset, pathSide } = object as unknown as Partial<model.TextPath>;
  const anchors = styles["pathAnchors"];
  const isWhole = Array.isArray(anchors) && anchors.length === 6 && anchors.every(Number.isFinite);
  return {
    on: isOnPath(object),
    shape: shape === "wave" || shape === "custom" ? shape : "circle",
    radius: numberOf(styles["pathRadius"]) ?? 20,
    waveWidth: numberOf(styles["pathWidthRadius"]) ?? 0,
    waveHeight: numberOf(styles["pathHeightRadius"]) ?? 10,
    // A text box has an alignment too, which nobody chose.
    align: [isOnPath(object) ? pathAlign : undefined, styles["pathAlign"]].map(String).find((align) => ALIGNS.includes(align)) ?? "center",
    startOffset: numberOf(pathStartOffset) ?? 0,
    side: pathSide === "right" ? "right" : "left",
    anchors: isWhole ? [...(anchors as number[])] : [],
  };
}

/** What the engine makes the line from. */
export function pathOptions(object: PageObject, { shape, align, radius, waveWidth, waveHeight, anchors }: TextPathSummary): TextPathOption {
  const { widthOfTextPath, heightOfTextPath } = object.zunStyles ?? {};
  return {
    type: shape,
    pathAlign: align,
    pathRadius: radius,
    widthOfTextPath: numberOf(widthOfTextPath) || object.width,
    pathWidthRadius: waveWidth,
    heightOfTextPath: numberOf(heightOfTextPath) || object.width,
    pathHeightRadius: waveHeight,
    ...(anchors.length === 6 && { pathAnchors: anchors }),
  };
}

/** The text's width on one line, with a little room. */
export function measureText(text: TextObject): number {
  const { fontFamily, fontSize, charSpacing, fontWeight, fontStyle } = text as TextObject & Pick<model.IText, "fontWeight" | "fontStyle">;
  const line = new model.IText(text.text.replace(/\r?\n/g, " "), { fontFamily, fontSize, charSpacing, fontWeight, fontStyle });
  return (line.width || 0) + 10;
}

/** Keeps the line's settings with the element, also for when it leaves the line and comes back. */
export function rememberPath(object: PageObject, { radius, align, waveWidth, waveHeight, anchors }: TextPathSummary, measured?: number): void {
  writeZun(object, {
    pathRadius: radius,
    pathAlign: align,
    pathWidthRadius: waveWidth,
    pathHeightRadius: waveHeight,
    pathAnchors: anchors.length === 6 ? anchors : undefined,
    ...(measured !== undefined && { widthOfTextPath: measured, heightOfTextPath: measured }),
  });
}

export const textPaths = (editing: Editing) => ({
  setTextPathShape(patch: Partial<Omit<TextPathSummary, "on">>, commit = true): void {
    const text = editing.active();
    if (!isOnPath(text)) return;
    const settings = { ...readTextPath(text)!, ...patch };
    const isOther = patch.shape !== undefined && patch.shape !== text.zunTextPathType;
    const canvas = editing.canvas()!;
    editing.change([text], () => {
      rememberPath(text, settings, isOther ? measureText(text as TextObject) : undefined);
      const { shape, align, startOffset, side } = settings;
      const follow = () => {
        text.set({ zunTextPathType: shape, pathAlign: align, pathStartOffset: startOffset, pathSide: side } as Partial<model.TextPath>);
        text.setPathOfText(canvas, pathOptions(text, settings));
      };
      // Another line takes the letters where they are; the same one, changed, stays where it is itself.
      if (isOther) keepMiddle(text, follow);
      else follow();
      if (commit) canvas.fire("znu_text_path_style_change", {});
    }, commit);
  },
});
