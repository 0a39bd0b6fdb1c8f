import { legalInXml } from "@wenucraft/design-format";
import type { Font } from "fontkit";
import { outlineOf, rounded, stretchesOf } from "./glyphs";
import { placesIn } from "./measure";
import { isMisread } from "./misread";
import { readableFont } from "./outline-fonts";
import { fallbacksOf, FONT_PROPS, paintOnly, type RunStyle, runStyle } from "./run-style";

const SVG = "http://www.w3.org/2000/svg";
const XLINK = "http://www.w3.org/1999/xlink";

/** Marks texts that stay text since their shapes would be other words, or lack letters. */
export const MISSPELT = "misspelt-as-shapes";

/** Part of a text that is written in one font, from one place. */
interface Run {
  text: string;
  x: number;
  y: number;
  /** Degrees about its place, for letters along a path. */
  turn: number;
  direction: "ltr" | "rtl";
  style: RunStyle;
  /** Its span, or the text node's parent. */
  source: Element;
}

/** Replaces the texts of SVG markup whose font has been read by their outlines; what has none stays text. */
export function textToShapes(markup: string): string {
  const page = new DOMParser().parseFromString(`<svg xmlns="${SVG}" xmlns:xlink="${XLINK}">${legalInXml(markup)}</svg>`, "image/svg+xml");
  if (page.querySelector("parsererror")) return markup;
  for (const text of [...page.querySelectorAll("text")]) {
    const runs = runsOf(text);
    if (!runs.some(({ style }) => readableFont(style.family, style.size))) continue;
    try {
      text.replaceWith(shapesOf(text, runs));
    } catch (reason) {
      // In some fonts, some letters can be read and others can't.
      console.warn("stays text:", reason);
      text.setAttribute("class", MISSPELT);
    }
  }
  const serializer = new XMLSerializer();
  return [...page.documentElement.childNodes].map((node) => serializer.serializeToString(node).replaceAll(` xmlns="${SVG}"`, "")).join("");
}

const numberOf = (element: Element, name: string) => parseFloat(element.getAttribute(name) ?? "");

function runsOf(text: Element): Run[] {
  const base = runStyle(text);
  const [x, y] = [numberOf(text, "x") || 0, numberOf(text, "y") || 0];
  const direction = text.getAttribute("direction") === "rtl" ? "rtl" : "ltr";
  return [...text.childNodes].flatMap((node): Run[] => {
    const content = node.textContent ?? "";
    if (!(node instanceof Element)) return content ? [{ text: content, x, y: y - base.shift, turn: 0, direction, style: base, source: text }] : [];
    const style = runStyle(node, base);
    const place = (name: string, otherwise: number) => (node.hasAttribute(name) ? numberOf(node, name) || 0 : otherwise);
    return [{ text: content, x: place("x", x), y: place("y", y) + place("dy", 0) - style.shift, turn: place("rotate", 0), direction, style, source: node }];
  });
}

function shapesOf(text: Element, runs: Run[]): Element {
  const group = element("g", { style: paintOnly(text) });
  const own = new Set([...FONT_PROPS, "x", "y", "xml:space", "style"]);
  for (const { name, value } of text.attributes) if (!own.has(name)) group.setAttribute(name, value);
  for (const run of runs) {
    const font = readableFont(run.style.family, run.style.size);
    if (!font) group.append(asText(text, run));
    else if (run.text.trim()) group.append(...outlined(run, font));
  }
  return group;
}

/** A run in a font that isn't outlined stays as it is. */
function asText(text: Element, { text: content, source }: Run): Element {
  const copy = text.cloneNode(false) as Element;
  copy.removeAttribute("transform");
  copy.append(source === text ? content : source.cloneNode(true));
  return copy;
}

const turned = ({ turn, x, y }: Run, shapes: Element[]): Element[] => {
  if (!turn || shapes.length === 0) return shapes;
  const group = element("g", { transform: `rotate(${turn} ${x} ${y})` });
  group.append(...shapes);
  return [group];
};

function outlined(run: Run, font: Font): Element[] {
  const { text, x, y, direction, style, source } = run;
  const paint = source.localName === "tspan" ? paintOnly(source) : "";
  const stretches = stretchesOf(font, text, direction);
  const places = stretches.length > 1 ? placesIn(style, text, direction, stretches) : [0];
  const pieces = stretches.map((stretch, i) => ({ ...stretch, x: x + places[i]! }));
  const missing = turned(run, pieces.filter(({ inFont, text }) => !inFont && text.trim()).map((piece) => inOtherFonts(piece.text, piece.x, y, style, paint)));
  if (pieces.some((piece) => piece.inFont && isMisread(style.family, piece.shown, piece.rightToLeft))) throw new Error("It would be misspelt.");
  const bolder = isBoldFile(font) ? 0 : imitatedBold(style);
  const slant = style.italic && !isItalicFile(font) ? -0.25 : 0;
  const form = new DOMMatrix().translate(x, y).rotate(run.turn).multiply(new DOMMatrix([1, 0, slant, 1, 0, 0])).translate(-x, -y);
  const path = pieces.filter((piece) => piece.inFont && piece.text.trim()).map((piece) => outlineOf(font, { ...piece, y, size: style.size, bolder, form })).join(" ");
  if (!path) return missing;
  return [...missing, element("path", { d: path, style: paint })];
}

function inOtherFonts(content: string, x: number, y: number, { stack, size, weight, italic }: RunStyle, paint: string): Element {
  const style = [`font-family: ${fallbacksOf(stack)}`, `font-size: ${size}px`, `font-weight: ${weight}`, italic ? "font-style: italic" : "", paint];
  const text = element("text", { "xml:space": "preserve", x: `${rounded(x)}`, y: `${rounded(y)}`, style: style.filter(Boolean).join("; ") });
  text.append(content);
  return text;
}

/** The page makes letters bold or slanted only where their file hasn't done so. */
const isBoldFile = (font: Font) => font["OS/2"].usWeightClass >= 600;
const isItalicFile = ({ "OS/2": { fsSelection } }: Font) => fsSelection.italic || fsSelection.oblique;

/** How much the page adds on each side of letters whose font has no bold cut: a smaller share of larger ones. */
function imitatedBold({ weight, size }: RunStyle): number {
  const isBold = weight.includes("bold") || (Number(weight) >= 600 && Number(weight) <= 900);
  const k = 1 / 24 + ((Math.min(36, Math.max(9, size)) - 9) / 27) * (1 / 32 - 1 / 24);
  return isBold ? (size * k) / 2 : 0;
}

/** Attributes without a value are left out. */
function element(name: string, attributes: Record<string, string>): Element {
  const made = document.createElementNS(SVG, name);
  for (const [key, value] of Object.entries(attributes)) if (value) made.setAttribute(key, value);
  return made;
}
