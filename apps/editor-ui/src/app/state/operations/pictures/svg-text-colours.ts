import { hex } from "../../../ui/colour";

/**
 * A colour in the text of an SVG file. What only looks like one is a reference (`url(#abc)`, `href="#abc"`),
 * a selector in a style sheet (`#abc { … }`) or a written character (`&#123;`).
 */
const COLOUR = /(?<!&|url\(\s*(?:["']|&quot;|&apos;|&#39;)?\s*|href\s*=\s*["']\s*)#(?:[0-9a-f]{6}|[0-9a-f]{3})\b(?![^;}"'<>]*\{)/gi;

/** Each colour once, in the order in which they first come. */
export function svgFileColors(text: string): string[] {
  return [...new Set([...text.matchAll(COLOUR)].map(([colour]) => hex(colour)!))];
}

/** The same drawing with another colour in place of one, however that is written. */
export function recolouredSvg(text: string, from: string, to: string): string {
  return text.replace(COLOUR, (colour) => (hex(colour) === from ? to.toUpperCase() : colour));
}
