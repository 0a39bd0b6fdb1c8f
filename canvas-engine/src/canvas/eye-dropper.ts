import { Canvas, type TPointerEvent } from "../model";
import type { Hook } from "../util/install-once";

declare module "../model" {
  interface Canvas {
    /** While the eye dropper is on, the colour under the pointer as "#rrggbb". */
    getColorEyeDropper(event: { e: TPointerEvent }): string | undefined;
  }
}

export const EyeDropperHook: Hook = {
  hook() {
    Canvas.prototype.getColorEyeDropper = function ({ e }) {
      if (!globalThis.eyeDropper) return undefined;
      const pixel = this.getViewportPoint(e).scalarMultiply(this.getRetinaScaling());
      const [red, green, blue] = this.getContext().getImageData(pixel.x, pixel.y, 1, 1).data;
      return "#" + [red, green, blue].map((value) => value!.toString(16).padStart(2, "0")).join("");
    };
  },
};
