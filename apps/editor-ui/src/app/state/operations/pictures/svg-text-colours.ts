import { hex } from "../../../ui/colour";

/**
 * A colour in the text of an SVG file. What only looks like one is a reference (`url(#abc)`, `href="#abc"`),
 * a selector in a style sheet (`#abc { … }`) or a written character (`&#123;`). It looks no further than that takes: some
 * files have thousands in one text.
 */
const COLOUR = /(?<!&|url\(\s{0,9}(?:["']|&quot;|&apos;|&#39;)?\s{0,9}|href\s{0,9}=\s{0,9}["']\s{0,9})#(?:[0-9a-f]{6}|[0-9a-f]{3})\b(?![^;}"'<>]{0,1000}\{)/gi;

/** Each colour once, in the order in which they first come. */
export function svgFileColors(text: string): string[] {
  return [...new Set([...text.matchAll(COLOUR)].map(([colour]) => hex(colour)!))];
}

/** The same drawing with another colour in place of one, however that is written. */
export function recolouredSvg(text: string, from: string, to: string): string {
  return text.replace(COLOUR, (colour) => (hex(colour) === from ? to.toUpperCase() : colour));
}
