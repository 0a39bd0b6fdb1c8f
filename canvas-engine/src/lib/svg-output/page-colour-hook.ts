import { StaticCanvas, util } from "../../model";
import type { Hook } from "../../util/install-once";
import { withProps } from "../../util/with-props";

/** The object model writes a page's colour as it stands, and one from a document might be markup. */
export const SvgPageColourHook: Hook = {
  hook() {
    const { _setSVGBgOverlayColor } = StaticCanvas.prototype;
    StaticCanvas.prototype._setSVGBgOverlayColor = function (markup, layer) {
      const name = `${layer}Color` as const;
      const colour = this[name];
      const written = typeof colour === "string" ? util.string.escapeXml(colour) : colour;
      withProps(this, { [name]: written }, () => _setSVGBgOverlayColor.call(this, markup, layer));
    };
  },
};
