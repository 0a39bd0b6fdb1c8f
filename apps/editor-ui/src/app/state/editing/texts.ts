import type { model } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "./editing";

/** Any element that carries a text; only some of them style their characters one by one. */
export type TextObject = PageObject & Pick<model.IText, "text" | "fontFamily" | "fontSize" | "textAlign" | "lineHeight" | "charSpacing" | "graphemeSplit">;

export interface TextRange {
  start: number;
  end: number;
}

export const isText = (object: PageObject | null | undefined): object is TextObject =>
  typeof (object as Partial<TextObject> | null | undefined)?.text === "string";

export const hasCharStyles = (object: PageObject | null | undefined): object is model.IText =>
  Boolean(object && "setSelectionStyles" in object);

export const isBeingTyped = (object: PageObject | null | undefined): object is model.IText =>
  hasCharStyles(object) && Boolean(object.isEditing);

/** Before something is added: nobody types any more, and what was done until then is an undo step of its own. */
export function finishTyping(editing: Editing): void {
  const object = editing.active();
  if (isBeingTyped(object)) object.exitEditing();
  editing.finishStep();
}

/** The characters that a person has selected while typing; a caret or the whole text means the element itself. */
export function editedRange(object: PageObject): TextRange | null {
  if (!isBeingTyped(object)) return null;
  const { selectionStart: start = 0, selectionEnd: end = 0 } = object;
  return start === end || (start === 0 && end >= object.text.length) ? null : { start, end };
}
