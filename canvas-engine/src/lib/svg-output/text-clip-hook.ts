import { FabricText } from "../../model";
import type { Hook } from "../../util/install-once";

/** A text that clips another object is written at its own place on the page. */
export const SvgTextClipHook: Hook = {
  hook() {
    FabricText.prototype.toClipPathSVG = function (reviver) {
      const transform = this.getSvgTransform(true);
      const markup = this._toSVG().join("").replace(/<(?:text|rect)(?=[\s>])/g, (tag) => `${tag} ${transform}`);
      return `\t${reviver ? reviver(markup) : markup}`;
    };
  },
};
