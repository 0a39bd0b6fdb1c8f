import { isPicture, keepPlace, model } from "@wenucraft/canvas-engine";
import { signal } from "@angular/core";
import type { Editing, PageObject } from "../../editing/editing";
import { hasCharStyles, isText, type TextObject } from "../../editing/texts";
import { adjust, type AdjustmentsSummary, readAdjustments } from "../pictures/adjustments";
import { align, alignmentOf, setFontSize } from "../text/shaping/curves";
import { type BlendSummary, readBlend } from "./blending";
import { writeGradient } from "./effects/gradient";
import { writeShadows } from "./effects/shadows";
import { writeStrokes } from "./effects/strokes";
import { type GradientSummary, readEffects, type ShadowLayer, type StrokeLayer } from "./effects/summary";
import { setFill } from "./fill";

const TYPE = ["fontFamily", "fontWeight", "fontStyle", "underline", "textAlign", "lineHeight", "charSpacing"] as const;

/** How an element is painted, without what it is. */
export interface CopiedStyle {
  opacity: number;
  fill?: string;
  typography?: Pick<model.IText, (typeof TYPE)[number] | "fontSize">;
  blend: BlendSummary;
  strokes: StrokeLayer[];
  shadows: ShadowLayer[];
  gradient?: GradientSummary;
  /** How a picture is filtered; what is blended into it stays its own. */
  adjustments?: AdjustmentsSummary;
}

/** What of a style the element took, and what it can't have. */
export interface StylePasteResult {
  applied: string[];
  skipped: string[];
}

export const copiedStyle = (editing: Editing) => {
  const styleClipboard = signal<CopiedStyle | null>(null);
  const one = () => {
    const object = editing.active();
    return object instanceof model.ActiveSelection ? null : object;
  };

  return {
    styleClipboard: styleClipboard.asReadonly(),

    copyStyle(): boolean {
      const object = one();
      if (object) styleClipboard.set(styleOf(object));
      return object !== null;
    },

    pasteStyle(): StylePasteResult | null {
      const [object, style] = [one(), styleClipboard()];
      if (!object || !style) return null;
      const result: StylePasteResult = { applied: [], skipped: [] };
      editing.change([object], () => putOn(object, style, result));
      return result;
    },
  };
};

function styleOf(object: PageObject): CopiedStyle {
  const { strokes, shadows, gradient } = readEffects(object);
  const adjustments = readAdjustments(object);
  return {
    opacity: object.opacity ?? 1,
    // What a picture or a group has as its fill is nothing that anybody sees.
    ...(typeof object.fill === "string" && object.fill && (isText(object) || isPlainShape(object)) && { fill: object.fill }),
    ...(isText(object) && { typography: { ...model.util.pick(object as TextObject & model.IText, [...TYPE, "fontSize"]), textAlign: alignmentOf(object) } as CopiedStyle["typography"] }),
    blend: readBlend(object),
    strokes,
    shadows,
    ...(gradient?.on && { gradient }),
    ...(adjustments && { adjustments }),
  };
}

const isPlainShape = (object: PageObject) => !(object instanceof model.FabricImage) && !(object instanceof model.Group) && !isPicture(object) && object.type !== "line";

function putOn(object: PageObject, style: CopiedStyle, { applied, skipped }: StylePasteResult): void {
  const take = (label: string, can: boolean, work: () => void): void => {
    (can ? applied : skipped).push(label);
    if (can) work();
  };
  const { fill, typography, blend, strokes, shadows, gradient, adjustments } = style;
  take("opacity", true, () => object.set({ opacity: style.opacity }));
  if (fill) take("colour", isText(object), () => setFill(object, fill));
  if (typography) take("font", isText(object), () => setType(object as TextObject, typography));
  take("blend mode", true, () =>
    object.set({ globalCompositeOperation: blend.op as GlobalCompositeOperation, globalCompositeOperationInDownload: blend.download as GlobalCompositeOperation | null }),
  );
  const own = readEffects(object);
  if (own.stroke) take(labelOf("stroke", strokes), true, () => writeStrokes(object, strokes));
  else if (strokes.length > 0) skipped.push("stroke");
  writeShadows(object, shadows);
  if (shadows.length > 0) applied.push(labelOf("shadow", shadows));
  if (gradient) take("gradient", own.gradient !== null, () => writeGradient(object, { ...gradient, opacity: gradient.opacity ?? 1 }));
  else if (own.gradient?.on) writeGradient(object, { on: false });
  if (adjustments) take("adjustments", readAdjustments(object) !== null, () => adjust(object as model.FabricImage, adjustments));
}

const labelOf = (name: string, list: unknown[]) => (list.length > 1 ? `${list.length} ${name}s` : name);

/** Characters give up what they have of their own, as when a font is chosen. */
function setType(text: TextObject, { fontSize, textAlign, ...type }: NonNullable<CopiedStyle["typography"]>): void {
  if (hasCharStyles(text)) for (const name of ["fontFamily", "fontWeight", "fontStyle", "underline"] as const) text.removeStyle(name);
  keepPlace(text, () => {
    align(text, textAlign);
    text.set(type as Partial<model.IText>);
  });
  setFontSize(text, fontSize);
}
