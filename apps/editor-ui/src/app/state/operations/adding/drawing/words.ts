import { model, readsRightToLeft } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { paintOf } from "./paint";
import { placeBy } from "./place";
import type { Reading } from "./reading";

/** A text's words, each row of letters that stand side by side as a text of its own. */
export function wordsOf(element: SVGTextElement, reading: Reading): PageObject[] {
  return piecesOf(element).flatMap((piece) => {
    const style = getComputedStyle(piece);
    const own = new DOMMatrix();
    const fill = reading.isClip ? "#000000" : paintOf(piece, "fill", own);
    const width = parseFloat(style.strokeWidth);
    const stroke = reading.isClip || !width ? null : paintOf(piece, "stroke", own);
    const fontSize = parseFloat(style.fontSize);
    const looks = {
      fill, stroke, strokeWidth: stroke ? width : 0, fontSize,
      fontFamily: style.fontFamily, fontWeight: style.fontWeight, fontStyle: style.fontStyle,
      charSpacing: (1000 * (parseFloat(style.letterSpacing) || 0)) / fontSize,
    };
    if (!fill && !stroke) return [];
    return rowsOf(piece).map(({ letters, x, y, angle }) => {
      const text = new model.FabricText(letters, looks as object);
      // Letters stand on a line that lies below their middle.
      placeBy(text, reading.place(element).translate(x, y).rotate(angle).translate(text.width / 2, (text._fontSizeFraction - 0.5) * text.height));
      return text;
    });
  });
}

/** Words that look alike; each piece is an element that can be asked for the place of its letters. */
function piecesOf(element: SVGTextElement): SVGTextContentElement[] {
  const nodes = element.ownerDocument.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const found: Node[] = [];
  while (nodes.nextNode()) if (nodes.currentNode.nodeValue!.trim()) found.push(nodes.currentNode);
  return found.map((node) => {
    const parent = node.parentNode as SVGTextContentElement;
    if (parent.childNodes.length === 1) return parent;
    const piece = element.ownerDocument.createElementNS(element.namespaceURI, "tspan") as SVGTextContentElement;
    parent.replaceChild(piece, node);
    piece.append(node);
    return piece;
  });
}

interface Row {
  letters: string;
  x: number;
  y: number;
  angle: number;
}

function rowsOf(piece: SVGTextContentElement): Row[] {
  const count = piece.getNumberOfChars();
  const written = piece.textContent!.replace(/\s+/g, " ");
  // The browser leaves out the space at the start of a line.
  const letters = written.slice(written.length > count && written.startsWith(" ") ? 1 : 0).slice(0, count);
  const places = letters.split("").map((_, at) => ({ start: piece.getStartPositionOfChar(at), end: piece.getEndPositionOfChar(at), angle: piece.getRotationOfChar(at) }));
  if (readsRightToLeft(letters)) {
    const left = Math.min(...places.flatMap(({ start, end }) => [start.x, end.x]));
    return [{ letters: letters.trim(), x: left, y: places[0]!.start.y, angle: 0 }];
  }
  const rows: Row[] = [];
  const gap = parseFloat(getComputedStyle(piece).fontSize) / 50;
  const isNear = (a: DOMPoint, b: DOMPoint) => Math.hypot(a.x - b.x, a.y - b.y) < gap;
  places.forEach(({ start, angle }, at) => {
    const before = places[at - 1];
    // The two halves of an emoji stand in one place.
    if (before?.angle === angle && (isNear(start, before.end) || isNear(start, before.start))) rows.at(-1)!.letters += letters[at];
    else rows.push({ letters: letters[at]!, x: start.x, y: start.y, angle });
  });
  return rows.filter((row) => row.letters.trim());
}
