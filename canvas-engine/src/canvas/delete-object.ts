import { Canvas, type FabricObject } from "../model";
import type { Hook } from "../util/install-once";

declare module "../model" {
  interface Canvas {
    /** Deletes the selection, but for what is protected, with its flow copies and the objects it masks. */
    deleteActiveObjects(): void;
    /** Deletes one object, protected or not, with its flow copies and the object it masks. */
    deleteObjectByObject(object: FabricObject): void;
    deleteObject(id: string): void;
  }
}

export const DeleteObjectHook: Hook = {
  hook() {
    Canvas.prototype.deleteActiveObjects = function () {
      const masked = this.getObjectsClipPathMapById();
      const doomed = this.getActiveObjects().flatMap((object) => [
        ...object.zunGetObjectsFlowObject(),
        ...(object.zunTurnOffDelete ? [] : [object, masked.get(object.id ?? "")]),
      ]);
      removeAll(this, doomed);
    };

    Canvas.prototype.deleteObjectByObject = function (object) {
      removeAll(this, [...object.zunGetObjectsFlowObject(), this.getClipPathOfItem(object.id), object]);
    };

    Canvas.prototype.deleteObject = function (id) {
      const object = this.getItem(id);
      if (object) this.deleteObjectByObject(object);
    };
  },
};

function removeAll(canvas: Canvas, objects: (FabricObject | null | undefined)[]) {
  canvas.remove(...objects.filter((object) => !!object));
  canvas.discardActiveObject();
  canvas.requestRenderAll();
}
