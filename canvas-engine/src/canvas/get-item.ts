import { StaticCanvas, type FabricObject } from "../model";
import type { Hook } from "../util/install-once";

declare module "../model" {
  interface StaticCanvas {
    getItem(id: string | undefined): FabricObject | null;
    /** The object that the mask with this id masks. */
    getClipPathOfItem(id: string | undefined): FabricObject | null;
    /** The masked objects by the id of their mask. */
    getObjectsClipPathMapById(): Map<string, FabricObject>;
  }
}

export const GetItemHook: Hook = {
  hook() {
    StaticCanvas.prototype.getItem = function (id) {
      return (id && this.getObjects().find((object) => object.id === id)) || null;
    };

    StaticCanvas.prototype.getClipPathOfItem = function (id) {
      return (id && this.getObjects().find((object) => object.clipPath?.id === id)) || null;
    };

    StaticCanvas.prototype.getObjectsClipPathMapById = function () {
      const masked = new Map<string, FabricObject>();
      for (const object of this.getObjects()) {
        if (object.clipPath?.id) masked.set(object.clipPath.id, object);
      }
      return masked;
    };
  },
};
