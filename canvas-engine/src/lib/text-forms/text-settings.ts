import { type FabricObject, type FabricText, util } from "../../model";

/** A text of whatever kind. */
export type AnyText = FabricObject & Pick<FabricText, "text" | "styles" | "graphemeSplit">;

/**
 * What a text hands on to one of another kind: its record, but fills, strokes, shadows and masks as they are.
 * A line to run along belongs to texts on a path alone: others can't be drawn with one.
 */
export function textSettings(text: FabricObject): Record<string, unknown> {
  const { type: _type, text: _text, path: _path, clipPath: _mask, ...record } = text.toObject() as unknown as Record<string, unknown>;
  return { ...record, ...util.pick(text, ["fill", "stroke", "shadow", "clipPath"]) };
}
