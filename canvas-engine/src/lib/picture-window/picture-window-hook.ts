import { FabricImage } from "../../model";
import type { Hook } from "../../util/install-once";
import { filterForDrawing } from "../filter-backend/as-shown";
import { sourceSize, windowOf } from "./picture-window";

/** The object model leaves the rest of a box empty that is larger than its picture. */
export const PictureWindowHook: Hook = {
  hook() {
    FabricImage.prototype._renderFill = function (ctx) {
      filterForDrawing(this, ctx);
      const source = this._element;
      if (!source) return;
      const { x, y, width, height } = windowOf(this, sourceSize(source));
      if (width > 0 && height > 0) ctx.drawImage(source, x, y, width, height, -this.width / 2, -this.height / 2, this.width, this.height);
    };
  },
};
