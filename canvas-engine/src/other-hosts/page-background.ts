import { Canvas } from "../model";
import type { Hook } from "../util/install-once";
import { shiftToAlign } from "../canvas/alignment";

declare module "../model" {
  interface Canvas {
    /** Moves the background picture to an edge or the centre of the page. */
    setAlignBackground(type: string): void;
    /** Removes the background picture ("image") or the background colour. */
    deleteBackground(type: string): void;
  }
}

export const BackgroundHook: Hook = {
  hook() {
    Canvas.prototype.setAlignBackground = function (type) {
      const picture = this.backgroundImage;
      if (!picture) return;
      const { left, top, width, height, scaleX, scaleY } = picture;
      const page = { left: 0, top: 0, width: this.zun_canvas_width, height: this.zun_canvas_height };
      const shift = shiftToAlign(type, { left, top, width: width * scaleX, height: height * scaleY }, page);
      picture.set({ left: left + shift.x, top: top + shift.y });
      picture.setCoords();
      this.requestRenderAll();
    };

    Canvas.prototype.deleteBackground = function (type) {
      if (type === "image") this.backgroundImage = undefined;
      else this.backgroundColor = "";
      this.renderAll();
      this.zunDataChanged();
    };
  },
};
