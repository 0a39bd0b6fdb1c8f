import { AlignToPageCommand, type AlignType } from "@wenucraft/canvas-engine";
import { asPattern } from "./pattern-tiles";
import type { Editing } from "../editing/editing";

const NUDGE_STEP_MS = 400;

/** Size, turn and place of the selected element. */
export const placing = (editing: Editing) => ({
  flip(axis: "x" | "y"): void {
    const object = editing.active();
    if (!object) return;
    const flip = axis === "x" ? "flipX" : "flipY";
    object.set(flip, !object[flip]);
    editing.afterStyle([object], true);
  },

  rotateBy(degrees: number): void {
    const object = editing.active();
    if (!object) return;
    object.rotate((((Math.round(object.angle) + degrees) % 360) + 360) % 360);
    editing.afterStyle([object], true);
  },

  /** In page units, as shown. With both sides and a kept ratio the height decides. */
  setSize({ width, height }: { width?: number; height?: number }, keepRatio: boolean): void {
    const object = editing.active();
    if (!object?.width || !object.height) return;
    if (object.type === "textbox" && isSide(width)) {
      // Its height follows its text.
      object.set({ width: width / (object.scaleX || 1) });
    } else {
      if (isSide(width)) {
        const scaleX = width / object.width;
        object.set({ scaleX, ...(keepRatio && { scaleY: scaleX * (object.scaleY / object.scaleX) }) });
      }
      if (isSide(height)) {
        const scaleY = height / object.height;
        object.set({ scaleY, ...(keepRatio && { scaleX: scaleY * (object.scaleX / object.scaleY) }) });
      }
    }
    editing.afterStyle([object], true);
  },

  alignToPage(type: AlignType): void {
    const object = editing.active();
    if (!object) return;
    new AlignToPageCommand(editing.canvas()!, type).execute();
    editing.afterStyle([object], true);
  },

  /** A run of nudges is one undo step. */
  nudge(x: number, y: number): void {
    const object = editing.active();
    if (!object || object.lockMovementX || editing.eachTarget().some(({ locked }) => locked)) return;
    const tiles = asPattern(object);
    tiles.beforeUpdateMinions?.(object);
    object.set({ left: object.left + x, top: object.top + y });
    object.setCoords();
    tiles.updateMinions?.(object);
    editing.afterStyle([object], false);
    editing.commitAfter(NUDGE_STEP_MS);
  },
});

const isSide = (length: number | undefined): length is number => Number(length) > 0;
