import { reviveObject, StaticCanvas, type ElementRecord } from "../model";
import type { Hook } from "../util/install-once";

declare module "../model" {
  interface StaticCanvas {
    /** Shows `object` only inside the outline of `shape`. */
    zunClipPath(object: FabricObject, shape: FabricObject): Promise<void>;
    zunUnClipPath(object: FabricObject, shape: FabricObject, shouldRenderAll?: boolean): void;
  }
}

export const ClippingMaskHook: Hook = {
  hook() {
    StaticCanvas.prototype.zunClipPath = async function (object, shape) {
      const maskCopy = await reviveObject(shape.toObject() as ElementRecord);
      shape.perPixelTargetFind = false;
      maskCopy.absolutePositioned = true;
      object.set("clipPath", maskCopy);
      this.renderAll();
      this.zunDataChanged();
    };

    StaticCanvas.prototype.zunUnClipPath = function (object, shape, shouldRenderAll = true) {
      shape.set({ absolutePositioned: false, perPixelTargetFind: true });
      if (shape.zunStyles?.clipToInverted) {
        shape.set({ zunStyles: { ...shape.zunStyles, clipToInverted: false }, opacity: 1 });
      }
      object.set("clipPath", undefined);
      if (!object.locked) object.set({ selectable: true, evented: true });
      if (!shouldRenderAll) return;
      this.renderAll();
      this.zunDataChanged();
    };
  },
};
