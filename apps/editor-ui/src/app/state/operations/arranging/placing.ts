import { AlignToPageCommand, type AlignType, model } from "@wenucraft/canvas-engine";
import { scaleToFit } from "./boxes";
import type { Editing } from "../../editing/editing";
import { roundingOf, setRounding } from "../look/corners";

/** Size, turn and place of the selected element. */
export const placing = (editing: Editing) => ({
  flip(axis: "x" | "y"): void {
    const object = editing.active();
    if (!object) return;
    const flip = axis === "x" ? "flipX" : "flipY";
    editing.change([object], () => object.set(flip, !object[flip]));
  },

  rotateBy(degrees: number): void {
    const object = editing.active();
    if (!object) return;
    editing.change([object], () => object.rotate((((Math.round(object.angle) + degrees) % 360) + 360) % 360));
  },

  /** In page units, as shown. With both sides and a kept ratio the height decides. A line has a length only. */
  setSize({ width, height }: { width?: number; height?: number }, keepRatio: boolean): void {
    const object = editing.active();
    if (!object?.width && !object?.height) return;
    editing.change([object], () => {
      if (object.type === "textbox" && isSide(width)) {
        // Its height follows its text.
        object.set({ width: width / (object.scaleX || 1) });
      } else {
        const rounding = keepRatio ? null : roundingOf(object);
        if (object.width && isSide(width)) {
          const scaleX = width / object.width;
          object.set({ scaleX, ...(keepRatio && { scaleY: scaleX * (object.scaleY / object.scaleX) }) });
        }
        if (object.height && isSide(height)) {
          const scaleY = height / object.height;
          object.set({ scaleY, ...(keepRatio && { scaleX: scaleY * (object.scaleX / object.scaleY) }) });
        }
        if (rounding) setRounding(object, rounding);
      }
    });
  },

  /** Scales the selected element to cover the page or to fit inside it, and centres it there. */
  fitImageToPage(mode: "fit" | "fill"): void {
    const object = editing.active();
    const canvas = editing.canvas();
    if (!canvas || !object?.width || !object.height) return;
    const { zun_canvas_width: width, zun_canvas_height: height } = canvas;
    editing.change([object], () => {
      // An outline keeps its width, so that the first step doesn't quite get there.
      for (let step = 0; step < 4; step += 1) {
        object.setCoords();
        const box = object.getBoundingRect();
        const factor = mode === "fit" ? scaleToFit(box, { width, height }) : Math.max(width / box.width, height / box.height);
        object.set({ scaleX: object.scaleX * factor, scaleY: object.scaleY * factor });
      }
      object.setPositionByOrigin(new model.Point(width / 2, height / 2), "center", "center");
    });
  },

  alignToPage(type: AlignType): void {
    const object = editing.active();
    if (!object) return;
    editing.change([object], () => new AlignToPageCommand(editing.canvas()!, type).execute());
  },

  /** A run of nudges is one undo step. */
  nudge(x: number, y: number): void {
    const object = editing.active();
    if (!object || object.lockMovementX || editing.eachTarget().some(({ locked }) => locked)) return;
    editing.change([object], () => object.set({ left: object.left + x, top: object.top + y }), "run");
  },
});

const isSide = (length: number | undefined): length is number => Number(length) > 0;
