import { inQuietFrame, sizeSvg } from "@wenucraft/canvas-engine";
import { linkedBy } from "./references";

const SVG = "http://www.w3.org/2000/svg";

/** The drawing in a file. One that isn't written as it should be is read as leniently as other programs do. */
export function drawingIn(file: string): SVGSVGElement | null {
  const text = sizeSvg(file.trim())?.text ?? file.trim();
  const { documentElement: root } = new DOMParser().parseFromString(text, "image/svg+xml");
  if (root instanceof SVGSVGElement && !root.querySelector("parsererror")) return root;
  return new DOMParser().parseFromString(text, "text/html").querySelector("svg");
}

/** Calls `read` while the browser has the drawing laid out, with all that it repeats. */
export const whileLaidOut = <R>(drawing: SVGSVGElement, read: () => R): R =>
  inQuietFrame(drawing, () => {
    // Diagram editors put plain words behind those that no design can show.
    for (const html of drawing.querySelectorAll("switch > foreignObject:not(:last-child)")) html.remove();
    writeOutRepeats(drawing, []);
    return read();
  });

/** Nobody can look into what a `<use>` element repeats, so a copy takes its place. */
function writeOutRepeats(container: Element, open: Element[]): void {
  for (const use of container.querySelectorAll("use")) {
    const source = linkedBy(use);
    // What repeats itself isn't drawn, and a clip path may repeat single shapes only.
    const isShown = source && !source.contains(use) && !open.includes(source) && !(use.matches("clipPath > use") && source.matches("g, svg, symbol, use"));
    const copy = isShown ? copyFor(use, source) : null;
    if (copy) writeOutRepeats(copy, [...open, source!]);
    use.replaceWith(...(copy ? [copy] : []));
  }
}

function copyFor(use: SVGUseElement, source: Element): Element {
  const place = use.ownerDocument.createElementNS(SVG, "g");
  const copy = use.ownerDocument.createElementNS(SVG, source.localName === "symbol" ? "svg" : source.localName);
  copyAttributes(use, place);
  copyAttributes(source, copy);
  place.setAttribute("transform", `${use.getAttribute("transform") ?? ""} translate(${use.x.baseVal.value} ${use.y.baseVal.value})`);
  if (copy.localName === "svg") for (const side of ["width", "height"]) if (use.hasAttribute(side)) copy.setAttribute(side, use.getAttribute(side)!);
  copy.append(...source.cloneNode(true).childNodes);
  place.append(copy);
  return place;
}

function copyAttributes(from: Element, to: Element): void {
  for (const attribute of from.attributes) to.setAttributeNode(attribute.cloneNode() as Attr);
}
