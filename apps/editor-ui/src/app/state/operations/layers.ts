import { OrderCommand, type OrderType } from "@wenucraft/canvas-engine";
import { labelFor } from "../editing/label";
import type { ClipRow } from "../selection/layer-rows";
import type { Editing, PageCanvas } from "../editing/editing";

export const layers = (editing: Editing) => {
  let chosenFromPanel = false;

  function restack(move: (canvas: PageCanvas) => unknown): void {
    const canvas = editing.canvas()!;
    move(canvas);
    canvas.afterOrder();
    editing.afterChange();
  }

  return {
    labelFor,

    selectLayer(id: string): void {
      const object = editing.find(id);
      if (!object) return;
      chosenFromPanel = true;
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
      if (object.visible) object.hide();
      else object.show();
      editing.afterChange();
    },

    toggleLayerLock(id: string): void {
      const object = editing.find(id);
      if (!object) return;
      if (object.locked) object.unlock();
      else object.lock();
      editing.afterChange();
    },

    /** One step towards the viewer, or away. */
    moveLayer(id: string, up: boolean): void {
      const object = editing.find(id);
      if (object) restack((canvas) => (up ? canvas.bringObjectForward(object) : canvas.sendObjectBackwards(object)));
    },

    /** 0 is the bottom of the stack. */
    moveLayerTo(id: string, index: number): void {
      const object = editing.find(id);
      if (!object) return;
      const objects = editing.canvas()!.getObjects();
      const target = Math.min(Math.max(index, 0), objects.length - 1);
      if (objects[target] !== object) restack((canvas) => canvas.moveObjectTo(object, target));
    },

    order(type: OrderType): void {
      if (editing.active()) restack((canvas) => new OrderCommand(canvas, type).execute());
    },

    /** Read from the canvas at each call: a clip is known as one only once its file has told about itself. */
    videoClips(): ClipRow[] {
      const chosen = editing.active();
      return (editing.canvas()?.getObjects() ?? []).flatMap((object, index) =>
        object.videoSrc ? [{ id: object.id ?? "", label: labelFor(object), index, selected: object === chosen }] : []);
    },
  };
};
