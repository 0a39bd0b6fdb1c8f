import { FabricImage, type ImageSource, Pattern, pictures } from "../../model";
import type { Hook } from "../../util/install-once";
import { isSvgUrl } from "../../util/kinds";
import { sizeSvg } from "./size-svg";
import { svgText } from "./svg-text";

declare global {
  interface HTMLImageElement {
    /** The address that this element was asked for, where it shows a copy of that file. */
    __zunSrc?: string;
    /** Whether the file had no size of its own. */
    __zunIsSized?: boolean;
  }
}

/** An SVG file without a pixel size loads at the size of its view box, and keeps its own address. */
export const SvgIntrinsicSizeHook: Hook = {
  hook() {
    loadSizedCopies();
    keepDrawnSize();
    tellCropFromOldBox();
    keepAddresses();
  },
};

function loadSizedCopies() {
  const { load } = pictures;
  pictures.load = async (url, options) => {
    const copy = url && isSvgUrl(url) ? await sizedCopy(url) : null;
    const element = await load(copy?.address ?? url, options);
    return copy ? Object.assign(element, { __zunSrc: url, __zunIsSized: copy.isSized }) : element;
  };
}

interface Copy {
  address: string;
  isSized: boolean;
}

const copies = new Map<string, Copy>();

/** Some drawings have other colours where the computer is set to dark. Pages are paper, there too. */
const forPaper = (text: string): string =>
  text
    .replace(/\(\s*prefers-color-scheme\s*:\s*(dark|light)\s*\)/gi, (_, scheme: string) => (scheme.toLowerCase() === "dark" ? "(max-width: 0)" : "(min-width: 0)"))
    .replace(/(?<![\w-])color-scheme\s*:\s*(?:light\s+dark|dark\s+light)\b/gi, "color-scheme: light");

/**
 * A copy with a size, in the colours for paper; null when the file does as it is, or can't be read.
 * A file with a foreign object is drawn from its text: drawn from an address, it would keep every pixel of the page from being read.
 */
async function sizedCopy(url: string): Promise<Copy | null> {
  const known = copies.get(url);
  if (known) return known;
  const text = await svgText(url);
  if (!text) return null;
  const sized = sizeSvg(text);
  const isTainting = /<([\w-]+:)?foreignObject[\s>]/i.test(text) && !url.startsWith("data:");
  const drawn = sized?.text ?? text;
  const content = forPaper(drawn);
  if (!sized?.changed && !isTainting && content === drawn) return null;
  const address = isTainting ? `data:image/svg+xml;charset=utf-8,${encodeURIComponent(content)}` : URL.createObjectURL(new Blob([content], { type: "image/svg+xml" }));
  const copy = { address, isSized: sized?.changed ?? false };
  copies.set(url, copy);
  return copy;
}

/** Stored boxes were measured before the file had a size: the picture's scale takes the difference. */
function keepDrawnSize() {
  const { setElement } = FabricImage.prototype;
  FabricImage.prototype.setElement = function (element, size) {
    setElement.call(this, element, size);
    const { __zunIsSized, naturalWidth, naturalHeight } = element as HTMLImageElement;
    if (!__zunIsSized || !naturalWidth || !naturalHeight || this.cropX || this.cropY) return;
    if (Math.abs(this.width - naturalWidth) <= 0.5 && Math.abs(this.height - naturalHeight) <= 0.5) return;
    this.set({
      scaleX: (this.width / naturalWidth) * (this.scaleX || 1),
      scaleY: (this.height / naturalHeight) * (this.scaleY || 1),
      width: naturalWidth,
      height: naturalHeight,
    });
    this.setCoords();
  };
}

/** A crop from the corner, with a hair that tells it from a box of that time. */
function tellCropFromOldBox() {
  const { toObject } = FabricImage.prototype;
  FabricImage.prototype.toObject = function (this: FabricImage, names?: never[]) {
    const record = toObject.call(this, names);
    const { __zunIsSized, naturalWidth, naturalHeight } = (this._originalElement ?? {}) as Partial<HTMLImageElement>;
    const isWhole = Math.abs(this.width - naturalWidth!) <= 0.5 && Math.abs(this.height - naturalHeight!) <= 0.5;
    return __zunIsSized && !this.cropX && !this.cropY && !isWhole ? { ...record, cropX: 0.001 } : record;
  } as typeof toObject;
}

function keepAddresses() {
  const { getSrc } = FabricImage.prototype;
  FabricImage.prototype.getSrc = function (filtered) {
    return addressOf(filtered ? this._element : this._originalElement) ?? getSrc.call(this, filtered);
  };

  const { sourceToString } = Pattern.prototype;
  Pattern.prototype.sourceToString = function () {
    return addressOf(this.source) ?? sourceToString.call(this);
  };
}

const addressOf = (element?: ImageSource | CanvasImageSource) => (element as HTMLImageElement | undefined)?.__zunSrc;
