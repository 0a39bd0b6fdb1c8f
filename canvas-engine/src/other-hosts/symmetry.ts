import { Canvas } from "../model";
import type { Hook } from "../util/install-once";
import { placeCopy } from "./copies";

declare module "../model" {
  interface Canvas {
    /** Adds copies of the active object, moved toward the other half of the page by percentages of the page. */
    orvaneCreateSymmetry(width: number | string, height: number | string): Promise<void>;
  }
}

export const SymmetryHook: Hook = {
  hook() {
    Canvas.prototype.orvaneCreateSymmetry = async function (width, height) {
      const active = this.getActiveObject();
      if (!active) return;
      const box = active.getBoundingRect();
      const zoom = this.getZoom();
      const { left, top } = active;
      const x = moved(left, box.width, this.getWidth() / zoom, width);
      const y = moved(top, box.height, this.getHeight() / zoom, height);
      const original = await active.clone();
      if (x !== left) await placeCopy(this, original, { left: x, top });
      if (y !== top) await placeCopy(this, original, { left, top: y });
      if (x !== left && y !== top) await placeCopy(this, original, { left: x, top: y });
      this.requestRenderAll();
      this.zunDataChanged();
    };
  },
};

function moved(start: number, size: number, page: number, percent: number | string): number {
  const distance = (page * (parseInt(String(percent), 10) || 0)) / 100;
  return start + size / 2 > page / 2 ? start - distance : start + distance;
}
