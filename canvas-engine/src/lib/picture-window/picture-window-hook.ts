import { FabricImage } from "../../model";
import type { Hook } from "../../util/install-once";
import { filterForDrawing } from "../filter-backend/as-shown";
import { sourceSize, windowOf } from "./picture-window";
import { sourceFor } from "./small-copies";

/** The object model leaves the rest of a box empty that is larger than its picture. */
export const PictureWindowHook: Hook = {
  hook() {
    FabricImage.prototype._renderFill = function (ctx) {
      filterForDrawing(this, ctx);
      if (!this._element) return;
      const size = sourceSize(this._element);
      const { x, y, width, height } = windowOf(this, size);
      if (!(width > 0 && height > 0)) return;
      const source = sourceFor(this, ctx);
      const drawn = sourceSize(source);
      const [across, down] = [drawn.width / size.width, drawn.height / size.height];
      ctx.drawImage(source, x * across, y * down, width * across, height * down, -this.width / 2, -this.height / 2, this.width, this.height);
    };
  },
};
