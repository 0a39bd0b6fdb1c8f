import { keepMiddle, keepPlace, type model } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../../editing/editing";
import { numberOf, writeZun } from "../../../editing/element-styles";
import { isText, type TextObject } from "../../../editing/texts";

export interface CurveSummary {
  on: boolean;
  radius: number;
  spacing: number;
  /** The arc stands upside down. */
  reverse: boolean;
  /** A tighter radius breaks the arc, a wider one is as good as a line. */
  min: number;
  max: number;
  effect: string;
  lean: number;
  slant: number;
}

/** Settings of a curved text, as its kind has them. */
export interface CurveSettings {
  radius: number;
  spacing: number;
  reverse: boolean;
  effect: string;
  distortLean: number;
  distortSlant: number;
}

export type CurvedObject = TextObject & CurveSettings & { smallFont: number; largeFont: number };

export const isCurved = (object: PageObject | null): object is CurvedObject => object?.type === "curvedText" && isText(object);

export function readCurve(object: PageObject): CurveSummary | null {
  if (!isText(object) || (object.type !== "textbox" && !isCurved(object))) return null;
  const { radius, spacing, reverse, effect, distortLean, distortSlant } = object as Partial<CurveSettings>;
  const styles = object.zunStyles;
  const scale = Math.abs(object.scaleX) || 1;
  const letter = scale >= 1 ? object.fontSize * scale : object.fontSize / scale;
  return {
    on: isCurved(object),
    radius: Math.round(numberOf(radius) ?? 0),
    spacing: Math.round(numberOf(spacing) ?? 5),
    reverse: Boolean(reverse),
    min: Math.round(2 * letter),
    max: Math.round(Math.max(2, object.text.length) * letter),
    effect: effect || (styles?.["curveEffect"] as string | undefined) || "curved",
    lean: Math.round(numberOf(distortLean, styles?.["distortLean"]) ?? 0),
    slant: Math.round(numberOf(distortSlant, styles?.["distortSlant"]) ?? 0),
  };
}

/** Effects that give every letter a size of its own. */
const GRADED = ["smallToLarge", "largeToSmallTop", "largeToSmallBottom", "bulge"];

export const curves = (editing: Editing) => ({
  setCurve(patch: Partial<CurveSettings>, commit = true): void {
    const text = editing.active();
    if (!isCurved(text)) return;
    const isChosen = patch.effect !== undefined && patch.effect !== text.effect && GRADED.includes(patch.effect);
    const sizes = isChosen ? { smallFont: text.fontSize / 3, largeFont: text.fontSize } : {};
    editing.change([text], () => {
      keepMiddle(text, () => text.set({ ...patch, ...sizes } as Partial<model.FabricObject>));
      const { radius, spacing, effect, distortLean, distortSlant } = text;
      writeZun(text, { radius, spacing, curveEffect: effect, distortLean, distortSlant });
      if (commit) editing.canvas()!.fire("znu_curved_text_style_change", {});
    }, commit);
  },
});

/** How a text is aligned, or will be once it is straight again. */
export const alignmentOf = (text: TextObject): string => (isCurved(text) && (text.zunStyles?.["textAlignBefore"] as string | undefined)) || text.textAlign || "left";

/** To a curve, left and right are the sides of its circle: it stays on top, and is aligned once it is straight again. */
export function align(text: TextObject, textAlign: string): void {
  const isSide = textAlign === "left" || textAlign === "right";
  writeZun(text, { justified: textAlign.startsWith("justify") || undefined });
  if (isCurved(text)) writeZun(text, { textAlignBefore: isSide ? textAlign : undefined });
  if (!isCurved(text) || !isSide) text.set({ textAlign } as Partial<model.IText>);
}

/** Letters that have sizes of their own grow along. */
export function setFontSize(text: TextObject, fontSize: number): void {
  const grown = isCurved(text) && text.fontSize > 0 ? fontSize / text.fontSize : null;
  const sizes = grown === null ? {} : { smallFont: (text as CurvedObject).smallFont * grown, largeFont: (text as CurvedObject).largeFont * grown };
  keepPlace(text, () => text.set({ fontSize, ...sizes }));
}
