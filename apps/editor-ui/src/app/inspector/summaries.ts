import type { SelectionSummary } from "../state/canvas-bridge";
import { BLEND_MODES } from "./blend-modes";

export type SectionKey = "element" | "align" | "transform" | "blend" | "arrange";

type Item = string | false | null;
const joined = (...items: Item[]) => items.filter(Boolean).join(" · ");

/** What each section says of the selected element while it is folded. */
export function sectionSummaries(sel: SelectionSummary, fontName: (stack: string) => string): Record<SectionKey, string> {
  const { textStyle: text, blend } = sel;
  return {
    element: text
      ? joined(fontName(text.fontFamily), sel.fontSize ? String(Math.round(sel.fontSize)) : null, text.bold && "Bold", text.italic && "Italic", text.underline && "Underline")
      : "",
    align: joined(sel.flipX && "Flipped ↔", sel.flipY && "Flipped ↕"),
    transform: joined(sel.angle !== 0 && `${sel.angle}°`, `${Math.round(sel.width)} × ${Math.round(sel.height)}`),
    blend: joined(
      sel.opacity < 1 && `${Math.round(sel.opacity * 100)}% opacity`,
      blend.op !== "source-over" && (BLEND_MODES.find((mode) => mode.op === blend.op)?.label ?? blend.op),
      blend.download !== null && "cut out in download",
    ),
    arrange: "",
  };
}

/** What several elements have in common. */
export function severalSummary(sel: SelectionSummary, fontName: (stack: string) => string): string {
  return joined(
    sel.mixed.length === 0 && "All the same",
    sel.mixed.includes("fill") && "Several colours",
    sel.textStyle && (sel.mixed.includes("fontFamily") ? "Several fonts" : fontName(sel.textStyle.fontFamily)),
  );
}
