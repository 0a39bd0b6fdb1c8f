/** The kinds of object that hold a text. */
export const TEXT_TYPES: ReadonlySet<string> = new Set(["text", "i-text", "textbox", "curvedText", "textPath", "textboxPattern"]);

interface Element {
  type: string;
  zunElementType?: string;
  videoSrc?: string;
}

export const isText = (o?: Element | null): boolean => Boolean(o && (TEXT_TYPES.has(o.type) || o.zunElementType === "text"));

/** A still picture, or a shape that came from an SVG file: what picture effects apply to. */
export const isPicture = (o?: Element | null): boolean =>
  Boolean(o && ((o.type === "image" && !o.videoSrc) || (o.type === "group" && o.zunElementType === "shape")));

export const isSvgUrl = (url: string): boolean => /^data:image\/svg\+xml|\.svg(?=[?#]|$)/i.test(url);
