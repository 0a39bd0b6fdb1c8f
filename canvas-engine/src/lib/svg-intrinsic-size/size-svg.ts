export interface SizedSvg {
  text: string;
  width: number;
  height: number;
  /** The root element was given its size; otherwise it had one. */
  changed: boolean;
}

/** Finds the pixel size of an SVG, and writes it into the root element of one that only has a view box. */
export function sizeSvg(text: string): SizedSvg | null {
  const [tag] = /<svg(?![\w:.-])[^<>]*>/i.exec(text) ?? [];
  if (!tag) return null;
  const width = attribute(tag, "width");
  const height = attribute(tag, "height");

  if (isAbsolute(width) && isAbsolute(height)) {
    if (!isPixels(width) || !isPixels(height)) return null;
    return { text, width: parseFloat(width), height: parseFloat(height), changed: false };
  }
  const view = viewBoxOf(tag);
  if (!view) return null;
  const size = fit(view, width, height);
  const sized = tag
    .replace(quoted("width"), "")
    .replace(quoted("height"), "")
    .replace(/^<svg/i, () => `<svg width="${size.width}" height="${size.height}"`);
  return { text: text.replace(tag, () => sized), ...size, changed: true };
}

const quoted = (name: string) => new RegExp(`\\s${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`, "i");

function attribute(tag: string, name: string): string {
  const match = quoted(name).exec(tag);
  return (match?.[1] ?? match?.[2] ?? "").trim();
}

const isAbsolute = (length: string) => !length.endsWith("%") && parseFloat(length) > 0;

const isPixels = (length: string) => /^[\d.]+(px)?$/i.test(length);

function viewBoxOf(tag: string) {
  const numbers = attribute(tag, "viewBox").split(/[\s,]+/).map(Number);
  const [, , width, height] = numbers;
  return numbers.length === 4 && !numbers.some(Number.isNaN) && width > 0 && height > 0 ? { width, height } : null;
}

/** One side given in pixels sets the other by the view box. */
function fit(view: { width: number; height: number }, width: string, height: string) {
  if (isBare(width)) return { width: parseFloat(width), height: (parseFloat(width) * view.height) / view.width };
  if (isBare(height)) return { width: (parseFloat(height) * view.width) / view.height, height: parseFloat(height) };
  return view;
}

const isBare = (length: string) => isAbsolute(length) && !/[a-z]/i.test(length.replace(/px$/i, ""));
