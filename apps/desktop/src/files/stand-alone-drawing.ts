import { isUtf8 } from "node:buffer";

/**
 * The drawing as a picture that any page shows: in UTF-8, as which pages read all of them, and saying that it is one.
 * What was cut out of a web page doesn't.
 */
export function standAloneDrawing(svg: Uint8Array): Uint8Array {
  const stored = isUtf8(svg) ? svg : inUtf8(svg);
  // Keeps every byte.
  const text = Buffer.from(stored).toString("latin1");
  const root = /<svg(?=[\s/>])(?:"[^"]*"|'[^']*'|[^>"'])*/.exec(text);
  if (!root) return stored;
  const missing = [
    /\sxmlns\s*=/.test(root[0]) ? "" : ' xmlns="http://www.w3.org/2000/svg"',
    /\sxmlns:xlink\s*=/.test(root[0]) || !/\sxlink:/.test(text) ? "" : ' xmlns:xlink="http://www.w3.org/1999/xlink"',
  ].join("");
  const inside = root.index + "<svg".length;
  return missing ? Buffer.from(text.slice(0, inside) + missing + text.slice(inside), "latin1") : stored;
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
