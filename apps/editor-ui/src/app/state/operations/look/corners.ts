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

export const corners = (editing: Editing) => ({
  /** A radius on the page: the corners are round however unevenly the element is stretched. */
  setCornerRadius(radius: number, commit = true): void {
    const object = editing.active();
    const box = object && !object.locked ? cornerBox(object) : null;
    if (!object || !box) return;
    const wanted = Math.min(longestRadius(object, box), Math.max(0, Number(radius) || 0));
    const { x, y } = scalesOf(object);
    const [rx, ry] = [wanted / x, wanted / y];
    editing.change([object], () => {
      if (object instanceof model.Rect) object.set({ rx, ry });
      else (object as model.Path).set({ path: new model.Path(outlinePath({ ...outlineOf(object)!, rx, ry })).path });
    }, commit);
  },
});
