import { isMaskedBy, OrderCommand, type OrderType } from "@wenucraft/canvas-engine";
import type { Editing, PageCanvas, PageObject } from "../../editing/editing";
import { labelFor } from "../../editing/label";
import { isBeingTyped } from "../../editing/texts";
import { withMasks } from "../pictures/masks";

export interface LayerRow {
  id: string;
  label: string;
  type: string;
  zunType: string;
  locked: boolean;
  visible: boolean;
  /** 0 is the bottom of the stack. */
  index: number;
  selected: boolean;
  /** Plays a clip. */
  video: boolean;
  /** The bleed's lines: they can be hidden, and nothing else. */
  isAid: boolean;
}

export type ClipRow = Pick<LayerRow, "id" | "label" | "index" | "selected">;

const isAid = (object: PageObject) => Boolean(object.excludeFromExport);

/** The page's elements, the topmost first. */
export function readLayers(canvas: PageCanvas | null): LayerRow[] {
  const chosen = canvas?.getActiveObject()?.id;
  const row = (object: PageObject, index: number): LayerRow => ({
    id: object.id ?? "",
    label: labelFor(object),
    type: object.type,
    zunType: object.zunElementType ?? "",
    locked: Boolean(object.locked),
    visible: object.visible !== false,
    index,
    selected: Boolean(object.id) && object.id === chosen,
    video: Boolean(object.videoSrc),
    isAid: isAid(object),
  });
  return (canvas?.getObjects() ?? []).map(row).reverse();
}

export const layers = (editing: Editing) => {
  let chosenFromPanel = false;

  /** The bleed's lines have a row, by which they can be hidden; they are no part of the design. */
  const element = (id: string) => {
    const object = editing.find(id);
    return object && isAid(object) ? null : object;
  };

  /** The lines of the bleed lie over the elements, so that nothing has to pass them. An order that stays is no change. */
  function restack(move: (canvas: PageCanvas) => unknown): void {
    editing.finishStep();
    const canvas = editing.canvas()!;
    const raiseAids = () => canvas.getObjects().filter(isAid).forEach((aid) => canvas.bringObjectToFront(aid));
    raiseAids();
    const before = canvas.getObjects();
    move(canvas);
    raiseAids();
    if (canvas.getObjects().every((object, index) => object === before[index])) return;
    canvas.afterOrder();
    editing.changed();
  }

  /** A picture takes along its mask, right behind it: elsewhere it would cover the picture, or lose its outline. */
  const moveWithMasks = (objects: PageObject[], move: (canvas: PageCanvas, whole: PageObject[]) => unknown) =>
    restack((canvas) => {
      const whole = withMasks(objects, canvas.getObjects());
      move(canvas, whole);
      for (const mask of whole.filter((object) => !objects.includes(object))) {
        const others = canvas.getObjects().filter((object) => object !== mask);
        canvas.moveObjectTo(mask, others.findIndex((object) => isMaskedBy(object, mask.id)));
      }
    });

  const reorder = (type: OrderType, objects: PageObject[]) =>
    moveWithMasks(objects, (canvas, whole) => new OrderCommand(canvas, type, whole).execute());

  /** What is hidden or locked while several are selected would still be dragged and deleted with them. A picture and its mask stay together. */
  function leaveOut(object: PageObject): void {
    const chosen = editing.eachTarget();
    if (chosen.length < 2 || !chosen.includes(object)) return;
    const takes = (one: PageObject, other: PageObject) => withMasks([one], chosen).includes(other);
    const rest = chosen.filter((other) => !takes(object, other) && !takes(other, object));
    chosenFromPanel ||= rest.length === 1;
    editing.select(rest);
  }

  return {
    labelFor,

    selectLayer(id: string): void {
      const object = element(id);
      if (!object) return;
      // The same element again changes nothing, so nobody would ask.
      chosenFromPanel ||= editing.active() !== object;
      // The next key is for the element, not for its letters.
      if (isBeingTyped(object)) object.exitEditing();
      editing.select([object]);
    },

    /** For a row whose element has no id. */
    selectAt(index: number): void {
      const object = editing.canvas()?.getObjects()[index];
      if (object) editing.select([object]);
    },

    /** Whether the last choice was made in a panel, which then stays open; asking forgets it. */
    takeSelectedFromPanel(): boolean {
      const taken = chosenFromPanel;
      chosenFromPanel = false;
      return taken;
    },

    toggleLayerVisible(id: string): void {
      const object = editing.find(id);
      if (!object) return;
      editing.finishStep();
      if (isBeingTyped(object)) object.exitEditing();
      if (object.visible) {
        leaveOut(object);
        object.hide();
      } else object.show();
      if (!isAid(object)) return editing.changed();
      editing.canvas()!.requestRenderAll();
      editing.refresh();
    },

    toggleLayerLock(id: string): void {
      const object = element(id);
      if (!object) return;
      editing.finishStep();
      if (isBeingTyped(object)) object.exitEditing();
      if (object.locked) object.unlock();
      else {
        leaveOut(object);
        object.lock();
      }
      editing.changed();
    },

    /** One step towards the viewer, or away. */
    moveLayer(id: string, up: boolean): void {
      const object = element(id);
      if (object) reorder(up ? "bring_forward" : "bring_backward", [object]);
    },

    /** 0 is the bottom of the stack. */
    moveLayerTo(id: string, index: number): void {
      const object = element(id);
      if (!object) return;
      const below = editing.canvas()!.getObjects().filter((other) => other !== object).slice(0, Math.max(index, 0));
      moveWithMasks([object], (canvas) => canvas.moveObjectTo(object, below.filter((other) => !isAid(other)).length));
    },

    order(type: OrderType): void {
      if (editing.active()) reorder(type, editing.eachTarget());
    },

    /** Read from the canvas at each call: a clip is known as one only once its file has told about itself. */
    videoClips(): ClipRow[] {
      const chosen = editing.active();
      return (editing.canvas()?.getObjects() ?? []).flatMap((object, index) =>
        object.videoSrc ? [{ id: object.id ?? "", label: labelFor(object), index, selected: object === chosen }] : []);
    },
  };
};
