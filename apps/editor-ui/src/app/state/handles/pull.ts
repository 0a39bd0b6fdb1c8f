import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../editing/editing";
import { cornerBox, scalesOf } from "../operations/look/corners";
import { type CurveSettings, isCurved, readCurve } from "../operations/text/shaping/curves";
import { isOnPath, readTextPath, type TextPathSummary } from "../operations/text/shaping/text-paths";
import { anchorsOf, measuredHeight, measuredWidth, pageWidthOf, zeroOf } from "./handle-set";

/** Settings of the element's form, which its dots stand for: a corner's radius, a curve's, or a line's. */
export type HandlePatch = Partial<CurveSettings> & Partial<Omit<TextPathSummary, "on">>;

/** The inverse of where the dots are: the dot follows the pointer as far as the element allows it. */
export function pulledTo(object: PageObject, id: string, point: model.Point): HandlePatch | null {
  const { x, y } = point.transform(model.util.invertTransform(object.calcTransformMatrix()));
  if (id === "radius") return cornerPulled(object, x, y);
  if (isCurved(object)) {
    const { min = 20, max = 1000 } = readCurve(object) ?? {};
    return { radius: within(Math.round(Math.abs(y)), min, max), reverse: y > 0 };
  }
  return isOnPath(object) ? pathPulled(object, id, x, y) : null;
}

function cornerPulled(object: PageObject, x: number, y: number): HandlePatch | null {
  const box = cornerBox(object);
  if (!box) return null;
  const scale = scalesOf(object);
  const inset = Math.min((x + box.w / 2) * scale.x, (y + box.h / 2) * scale.y);
  return { radius: Math.round(within(inset, 0, Math.min(box.w * scale.x, box.h * scale.y) / 2)) };
}

function pathPulled(text: model.TextPath, id: string, x: number, y: number): HandlePatch {
  const path = readTextPath(text)!;
  if (path.shape === "custom") {
    const at = { a0: 0, a1: 2 }[id] ?? 4;
    const zero = zeroOf(text);
    return { anchors: anchorsOf(text, path).with(at, x - zero.x).with(at + 1, y - zero.y) };
  }
  if (path.shape === "circle") return { radius: within(Math.round((Math.hypot(x, y) * 200) / pageWidthOf(text)), 1, 100) };
  if (id === "length") return { waveWidth: within(Math.round((Math.abs(x) / (measuredWidth(text) / 2) - 1) * 100), 0, 100) };
  return { waveHeight: within(Math.round((-y / measuredHeight(text)) * 100), -100, 100) };
}

const within = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value)) + 0;
