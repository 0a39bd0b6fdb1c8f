import { FabricImage, util } from "../../model";
import type { Hook } from "../../util/install-once";
import { filterWhole } from "../filter-backend/as-shown";
import { sourceSize, windowOf } from "../picture-window/picture-window";

const { escapeXml } = util.string;

/** A picture that shows a part of its source, or another size of it, is written as a window onto the source. */
export const SvgImageSizeHook: Hook = {
  hook() {
    const { _toSVG } = FabricImage.prototype;
    FabricImage.prototype._toSVG = function () {
      filterWhole(this);
      const view = viewOf(this);
      if (!view) return _toSVG.call(this);
      const outline = outlineOf(this);
      return this.paintFirst === "fill" ? [...view, ...outline] : [...outline, ...view];
    };
  },
};

function viewOf(picture: FabricImage): string[] | null {
  const { width: elW, height: elH } = sourceSize(picture._originalElement);
  const [w, h] = [Number(picture.width), Number(picture.height)];
  const { x, y, width, height } = windowOf(picture, { width: elW, height: elH });
  const isWhole = x === 0 && y === 0 && width === elW && height === elH && elW === w && elH === h;
  if (!elW || !elH || isWhole) return null;

  return [
    `\t<svg ${boxOf(w, h)} viewBox="${x} ${y} ${width} ${height}" preserveAspectRatio="none" overflow="hidden">\n`,
    "\t<image ",
    "COMMON_PARTS",
    `xlink:href="${escapeXml(picture.getSvgSrc(true))}" width="${elW}" height="${elH}"></image>\n`,
    "\t</svg>\n",
  ];
}

function outlineOf(picture: FabricImage): string[] {
  if (!picture.stroke && !picture.strokeDashArray) return [];
  const { fill } = picture;
  picture.fill = null;
  try {
    return [`\t<rect ${boxOf(Number(picture.width), Number(picture.height))} style="${picture.getSvgStyles()}" />\n`];
  } finally {
    picture.fill = fill;
  }
}

const boxOf = (w: number, h: number) => `x="${-w / 2}" y="${-h / 2}" width="${w}" height="${h}"`;
