import { FabricImage, util } from "../../model";
import { mongoObjectId } from "../../util/element-id";
import type { Hook } from "../../util/install-once";
import { filterForPrint } from "../filter-backend/as-shown";
import { sourceSize, windowOf } from "../picture-window/picture-window";

const { escapeXml } = util.string;

/** A picture that shows a part of its source, or another size of it, is written as that source with the rest cut off. */
export const SvgImageSizeHook: Hook = {
  hook() {
    const { _toSVG } = FabricImage.prototype;
    FabricImage.prototype._toSVG = function () {
      filterForPrint(this);
      const view = viewOf(this);
      if (!view) return _toSVG.call(this);
      const outline = outlineOf(this);
      return this.paintFirst === "fill" ? [...view, ...outline] : [...outline, ...view];
    };
  },
};

function viewOf(picture: FabricImage): string[] | null {
  const source = sourceSize(picture._element);
  const [w, h] = [Number(picture.width), Number(picture.height)];
  const { x, y, width, height } = windowOf(picture, source);
  const isWhole = x === 0 && y === 0 && width === source.width && height === source.height;
  if (!width || !height || (isWhole && width === w && height === h)) return null;

  const [across, down] = [w / width, h / height];
  const place = `x="${-w / 2 - x * across}" y="${-h / 2 - y * down}" width="${source.width * across}" height="${source.height * down}"`;
  const image = `<image ${place} preserveAspectRatio="none" xlink:href="${escapeXml(picture.getSvgSrc(true))}"></image>`;
  return ["\t<g ", "COMMON_PARTS", `>${isWhole ? image : cutTo(boxOf(w, h), image)}</g>\n`];
}

/** Not as a drawing of its own in the page's: other programs show all of that. */
function cutTo(box: string, image: string): string {
  const id = `imageCrop_${mongoObjectId()}`;
  return `<clipPath id="${id}"><rect ${box}></rect></clipPath><g clip-path="url(#${id})">${image}</g>`;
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
