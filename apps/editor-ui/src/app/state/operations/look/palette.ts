import { model } from "@wenucraft/canvas-engine";
import { hex } from "../../../ui/colour";
import { hasCharStyles } from "../../editing/texts";
import type { Editing, PageObject } from "../../editing/editing";

/** Kinds that carry a fill without showing it. */
const UNFILLED = ["image", "imagePattern", "line", "group", "placeholder"];

export const palette = (editing: Editing) => ({
  /** The page's colours, the most used first; null while it loads. */
  palette(limit = 16): string[] | null {
    const canvas = editing.canvas();
    if (!canvas) return null;
    const uses = new Map<string, number>();
    // The bleed's lines are no colours of the design.
    const elements = canvas.getObjects().filter((object) => !object.excludeFromExport);
    for (const paint of [...elements.flatMap(paints), canvas.backgroundColor]) {
      const colour = hex(paint);
      if (colour) uses.set(colour, (uses.get(colour) ?? 0) + 1);
    }
    return [...uses].sort(([, a], [, b]) => b - a).slice(0, limit).map(([colour]) => colour);
  },
});

function paints(object: PageObject): unknown[] {
  const letters = hasCharStyles(object) ? Object.values(object.styles).flatMap((line) => Object.values(line ?? {})) : [];
  const parts = object instanceof model.Group ? object.getObjects() : [];
  return [
    UNFILLED.includes(object.type) ? null : object.fill,
    object.stroke,
    object.shadow?.color,
    ...letters.map((letter) => letter?.fill),
    ...(object.zunColors ?? []),
    ...parts.flatMap(paints),
  ];
}
