import { ActiveSelection, Canvas } from "../model";
import type { Hook } from "../util/install-once";

declare module "../model" {
  interface Canvas {
    selectObject(id: string): void;
    selectObjects(ids: string[]): void;
  }
}

export const SelectObjectHook: Hook = {
  hook() {
    Canvas.prototype.selectObject = function (id) {
      this.discardActiveObject();
      const object = this.getItem(id);
      if (object) this.setActiveObject(object);
      this.requestRenderAll();
    };

    Canvas.prototype.selectObjects = function (ids) {
      this.discardActiveObject();
      const objects = this.getObjects().filter((object) => object.id && ids.includes(object.id));
      if (objects.length === 0) return;
      this.setActiveObject(objects.length === 1 ? objects[0]! : new ActiveSelection(objects, { canvas: this }));
      this.requestRenderAll();
    };
  },
};
