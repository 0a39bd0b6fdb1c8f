import { type IText, Point } from "../model";

/** What the object model keeps to itself: which end of a selection the keys move. */
export interface Selecting {
  _selectionDirection: "left" | "right" | null;
}

/** Where the next key begins, also while letters are selected. */
export const caretIndex = (text: IText): number =>
  (text as unknown as Selecting)._selectionDirection === "left" ? text.selectionStart : text.selectionEnd;

/** The upper and the lower end of the caret, on the text's canvas. */
export function caretEnds(text: IText): Point[] {
  const index = caretIndex(text);
  const { left, top, height } = text.getCursorRenderingData(index, text._getCursorBoundaries(index, true));
  return [top, top + height].map((y) => new Point(left, y).transform(text.calcTransformMatrix()).transform(text.getViewportTransform()));
}
