import { Canvas } from "../model";
import { mongoObjectId } from "../util/element-id";
import type { Hook } from "../util/install-once";
import { placeCopy, selectAll } from "./copies";

declare module "../model" {
  interface Canvas {
    /** Lays the active object out in columns and rows; the distances are percentages of its height. */
    orvaneAddGrid(rows: number, col: number, paddingX?: number | null, paddingY?: number | null, patternY?: number | null): Promise<void>;
  }
}

export const AddGridHook: Hook = {
  hook() {
    Canvas.prototype.orvaneAddGrid = async function (rows, col, paddingX, paddingY, patternY) {
      const active = this.getActiveObject();
      if (!active) return;
      const { width, height } = active.getBoundingRect();
      const original = await active.clone();
      const tag = { zunTagId: mongoObjectId() };
      const share = (percent?: number | null) => ((percent ?? 0) / 100) * height;
      let last = this.getActiveObjects();
      for (const object of last) object.set(tag);
      for (let column = 0; column < col; column += 1) {
        for (let row = 0; row < rows; row += 1) {
          const left = column * (width + share(paddingX));
          const top = row * (height + share(paddingY)) + (column % 2) * share(patternY);
          if (column + row > 0) last = await placeCopy(this, original, { left, top }, tag);
          else active.set({ left, top });
        }
      }
      active.setCoords();
      selectAll(this, last);
      this.requestRenderAll();
      this.zunDataChanged();
    };
  },
};
