import { StaticCanvas } from "../model";
import type { Hook } from "../util/install-once";

declare module "../model" {
  interface StaticCanvas {
    /** The place in the stack of the first object with this id. */
    getIndexById(id: string): number | null;
  }
}

export const GetIndexByIdHook: Hook = {
  hook() {
    StaticCanvas.prototype.getIndexById = function (id) {
      const index = this.getObjects().findIndex((object) => object.id === id);
      return index < 0 ? null : index;
    };
  },
};
