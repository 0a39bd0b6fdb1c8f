import { model } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../editing/editing";
import { outlineOf, outlinePath } from "./rect-outline";

export interface CornerSummary {
  /** As seen on the page. */
  radius: number;
  /** Half the shorter side. */
  max: number;
}

/** Sides and corners of a rectangle, without its scale. */
export interface CornerBox {
  w: number;
  h: number;
  rx: number;
  ry: number;
}

export function cornerBox(object: PageObject): CornerBox | null {
  if (!(object instanceof model.Rect)) return outlineOf(object);
  const { width: w, height: h, rx, ry } = object;
  return { w, h, rx: rx || 0, ry: ry || 0 };
}

/** Null for everything but a rectangle: rounding would draw something else. */
export function readCorners(object: PageObject): CornerSummary | null {
  const box = object.locked ? null : cornerBox(object);
  if (!box || !(box.w > 0 && box.h > 0)) return null;
  return { radius: Math.round(box.rx * scalesOf(object).x), max: Math.max(0, Math.round(longestRadius(object, box))) };
}

export const scalesOf = ({ scaleX, scaleY }: PageObject) => ({ x: Math.abs(scaleX) || 1, y: Math.abs(scaleY) || 1 });

const longestRadius = (object: PageObject, { w, h }: CornerBox) => Math.min(w * scalesOf(object).x, h * scalesOf(object).y) / 2;

/** How wide and how high corners are on the page. */
export type Rounding = Pick<CornerBox, "rx" | "ry">;

/** Null where there are none. */
export function roundingOf(object: PageObject): Rounding | null {
  const box = cornerBox(object);
  if (!box?.rx) return null;
  const { x, y } = scalesOf(object);
  const [rx, ry] = [box.rx * x, box.ry * y];
  // Those of a path end at half a side: they were longer before it was made so small.
  const isCut = (radius: number, side: number) => radius > side / 2 - 0.01;
  return { rx: isCut(box.rx, box.w) ? Math.max(rx, ry) : rx, ry: isCut(box.ry, box.h) ? Math.max(rx, ry) : ry };
}

export function setRounding(object: PageObject, rounding: Rounding): void {
  const { x, y } = scalesOf(object);
  const [rx, ry] = [rounding.rx / x, rounding.ry / y];
  const outline = outlineOf(object);
  if (object instanceof model.Rect) object.set({ rx, ry });
  else if (outline) {
    const drawn = outlinePath({ ...outline, rx: Math.min(rx, outline.w / 2), ry: Math.min(ry, outline.h / 2) });
    (object as model.Path).set({ path: new model.Path(drawn).path });
  }
}

export const corners = (editing: Editing) => ({
  /** A radius on the page: the corners are round however unevenly the element is stretched. */
  setCornerRadius(radius: number, commit = true): void {
    const object = editing.active();
    const box = object && !object.locked ? cornerBox(object) : null;
    if (!object || !box) return;
    const wanted = Math.min(longestRadius(object, box), Math.max(0, Number(radius) || 0));
    editing.change([object], () => setRounding(object, { rx: wanted, ry: wanted }), commit);
  },
});
