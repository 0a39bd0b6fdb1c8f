import { Group, Rect } from "../../model";
import type { Hook } from "../../util/install-once";

/** The object model can't write a group with a background colour. */
export const SvgGroupBackgroundHook: Hook = {
  hook() {
    Group.prototype._createSVGBgRect = function (reviver) {
      if (!this.backgroundColor) return "";
      const { width, height, backgroundColor: fill } = this;
      const box = new Rect({ width, height, fill, strokeWidth: 0 });
      const markup = box._toSVG().join("").replace("COMMON_PARTS", () => `style="${box.getSvgStyles()}" `);
      return reviver ? reviver(markup) : markup;
    };
  },
};
