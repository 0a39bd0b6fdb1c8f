import { Canvas, StaticCanvas } from "../model";
import { shuffleElements } from "./shuffle-elements";
import type { Hook } from "../util/install-once";

declare module "../model" {
  interface StaticCanvas {
    /** Exchanges the places of pictures, and of the texts that belong to them, at random. */
    shuffleElements(): void;
  }
}

export const OverrideHook: Hook = {
  hook() {
    const discardActiveObject = Canvas.prototype._discardActiveObject;

    // Picking a colour presses on objects all over the page: what is selected has to stay so.
    Canvas.prototype._discardActiveObject = function (this: Canvas, ...args) {
      return globalThis.eyeDropper ? false : discardActiveObject.apply(this, args);
    } as typeof discardActiveObject;

    StaticCanvas.prototype.shuffleElements = function () {
      shuffleElements(this.getObjects());
      this.renderAll();
      this.zunDataChanged();
    };
  },
};
