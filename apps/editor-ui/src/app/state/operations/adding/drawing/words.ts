import { model, readsRightToLeft } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { inPaintOrder, type Paint, paintFirstOf, paintOf } from "./paint";
import { placeBy } from "./place";
import type { Reading } from "./reading";
import { patternOn } from "./tiled";

/** Where letters stand in a text's box, as a share of their size from its upper end. */
const { _fontSizeMult: height, _fontSizeFraction: below } = model.FabricText.getDefaults() as Record<string, number>;
const LINE = height! * (1 - below!);

/** A text's words, each row of letters that stand side by side as a text of its own. */
export function wordsOf(element: SVGTextElement, reading: Reading): PageObject[] {
  const place = reading.place(element);
  return piecesOf(element).flatMap((piece, at, { length }) => {
    const style = getComputedStyle(piece);
    const fontSize = parseFloat(style.fontSize);
    const width = parseFloat(style.strokeWidth);
    const looks = {
      fontSize, fontFamily: style.fontFamily, fontWeight: style.fontWeight, fontStyle: style.fontStyle,
      paintFirst: paintFirstOf(style),
      charSpacing: (1000 * (parseFloat(style.letterSpacing) || 0)) / fontSize,
    };
    return rowsOf(piece, at === length - 1).flatMap(({ letters, x, y, angle }) => {
      const corner = new DOMMatrix().translate(x, y).rotate(angle).translate(0, -LINE * fontSize);
      const painted = (fill: Paint, stroke: Paint): PageObject[] => {
        if (!fill && !stroke) return [];
        const text = new model.FabricText(letters, { ...looks, fill, stroke, strokeWidth: stroke ? width : 0 } as object);
        placeBy(text, place.multiply(corner).translate(text.width / 2, text.height / 2));
        return [text];
      };
      if (reading.isClip) return painted("#000000", null);
      return inPaintOrder(
        style,
        patternOn("fill", piece, { ...reading, place: () => place }, () => painted("#000000", null)),
        painted(paintOf(piece, "fill", corner.inverse()), width ? paintOf(piece, "stroke", corner.inverse()) : null),
        width ? patternOn("stroke", piece, { ...reading, place: () => place }, () => painted(null, "#000000")) : [],
      );
    });
  });
}

/** Words that look alike; each piece is an element that can be asked for the place of its letters. */
function piecesOf(element: SVGTextElement): SVGTextContentElement[] {
  const nodes = element.ownerDocument.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const found: Node[] = [];
  while (nodes.nextNode()) {
    const { nodeValue, parentElement } = nodes.currentNode;
    if (nodeValue!.trim() && !parentElement!.closest("title, desc")) found.push(nodes.currentNode);
  }
  return found.map((node) => {
    const parent = node.parentNode as SVGTextContentElement;
    if (parent.childNodes.length === 1 && "getNumberOfChars" in parent) return parent;
    const piece = element.ownerDocument.createElementNS(element.namespaceURI, "tspan") as SVGTextContentElement;
    parent.replaceChild(piece, node);
    piece.append(node);
    return piece;
  });
}

/** With several of these, letters are moved or turned singly, and the last one may stand where it would in any case. */
const MOVED = ["y", "dx", "dy", "rotate"].flatMap((name) => [`[${name}*=" "]`, `[${name}*=","]`]).join();

interface Row {
  letters: string;
  x: number;
  y: number;
  angle: number;
}

function rowsOf(piece: SVGTextContentElement, isLast: boolean): Row[] {
  const letters = lettersOf(piece, isLast);
  if (!letters) return [];
  const placeOf = (at: number) => ({ start: piece.getStartPositionOfChar(at), end: piece.getEndPositionOfChar(at), angle: piece.getRotationOfChar(at) });
  const { start: { x, y }, angle } = placeOf(0);
  if (readsRightToLeft(letters)) return [{ letters, x: (piece as SVGGraphicsElement).getBBox().x, y, angle: 0 }];

  const gap = parseFloat(getComputedStyle(piece).fontSize) / 50;
  const isNear = (a: DOMPoint, b: DOMPoint) => Math.hypot(a.x - b.x, a.y - b.y) < gap;
  // For the place of each letter, the browser counts from the text's start. Mostly, the last one tells that all stand in a row.
  const end = new DOMMatrix().translate(x, y).rotate(angle).transformPoint({ x: piece.getSubStringLength(0, letters.length) });
  if (isNear(end, placeOf(letters.length - 1).end) && !piece.closest(MOVED)) return [{ letters, x, y, angle }];
  const rows: Row[] = [];
  letters.split("").map((_, at) => placeOf(at)).forEach(({ start, angle }, at, places) => {
    const before = places[at - 1];
    // The two halves of an emoji stand in one place.
    if (before?.angle === angle && (isNear(start, before.end) || isNear(start, before.start))) rows.at(-1)!.letters += letters[at];
    else rows.push({ letters: letters[at]!, x: start.x, y: start.y, angle });
  });
  return rows.filter((row) => row.letters.trim());
}

function lettersOf(piece: SVGTextContentElement, isLast: boolean): string {
  const count = piece.getNumberOfChars();
  // Some drawing programs keep every space, and people move words with them.
  const text = piece.textContent!.replace(getComputedStyle(piece).whiteSpace.startsWith("pre") ? /\s/g : /\s+/g, " ");
  // Otherwise the browser leaves out those at the end of a text and at the start of a line.
  const written = isLast ? text.trimEnd() : text;
  return written.slice(written.length > count && written.startsWith(" ") ? 1 : 0).slice(0, count);
}
