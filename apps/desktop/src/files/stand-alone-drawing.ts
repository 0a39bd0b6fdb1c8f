import { isUtf8 } from "node:buffer";

/** The drawing as a picture that any page shows: in UTF-8, and saying that it is one, which a drawing cut out of a web page doesn't. */
export function standAloneDrawing(svg: Uint8Array): Uint8Array {
  // Keeps every byte. Nothing may stand before the declaration, not even an empty line.
  const text = Buffer.from(isUtf8(svg) ? svg : inUtf8(svg)).toString("latin1").replace(/^\s+(?=<\?xml)/, "");
  const root = /<svg(?=[\s/>])(?:"[^"]*"|'[^']*'|[^>"']+)*/.exec(text);
  if (!root) return Buffer.from(text, "latin1");
  const inside = root.index + "<svg".length;
  const names = (space: string) => new RegExp(`\\s${space}\\s*=`).test(root[0]);
  const svgSpace = names("xmlns") ? "" : ' xmlns="http://www.w3.org/2000/svg"';
  const linkSpace = names("xmlns:xlink") || !/\sxlink:/.test(text) ? "" : ' xmlns:xlink="http://www.w3.org/1999/xlink"';
  return Buffer.from(text.slice(0, inside) + svgSpace + linkSpace + text.slice(inside), "latin1");
}

function inUtf8(svg: Uint8Array): Uint8Array {
  const start = Buffer.from(svg.subarray(0, 200)).toString("latin1");
  const named = /^<\?xml[^>]*\sencoding\s*=\s*["']([^"']+)/.exec(start)?.[1] ?? "utf-8";
  const encoding = start.startsWith("\xff\xfe") ? "utf-16le" : start.startsWith("\xfe\xff") ? "utf-16be" : named;
  try {
    return Buffer.from(new TextDecoder(encoding).decode(svg).replace(/^<\?xml[^>]*>/, ""));
  } catch {
    // An encoding that nobody knows.
    return svg;
  }
}
