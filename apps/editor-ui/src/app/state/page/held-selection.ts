import { changedLetters, type model, NEW_TEXT, placesInOtherCase } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../editing/editing";
import { isBeingTyped } from "../editing/texts";
import { standInForText } from "./stand-in";

/** Remembers what is selected, and where in it somebody types, until the page was loaded anew and has other objects. */
export function holdSelection({ active, eachTarget, find, select }: Editing): () => void {
  const ids = eachTarget().map(({ id }) => id);
  const goOnTyping = holdTyping(active());
  return () => {
    const objects = ids.flatMap((id) => (id && find(id)) || []).filter(({ visible }) => visible);
    select(objects);
    goOnTyping(objects[0]);
  };
}

function holdTyping(open: PageObject | null): (text?: PageObject) => void {
  if (!isBeingTyped(open)) return () => {};
  const { selectionStart, selectionEnd } = open;
  const before = open.graphemeSplit(open.text);
  const typedMeanwhile = document.activeElement === open.hiddenTextarea ? standInForText() : () => "";
  return (text) => {
    if (canBeTyped(text)) {
      text.enterEditing();
      // A placeholder is gone by now.
      const now = text.graphemeSplit(text.text);
      const { start, others } = changedLetters(before, now, before.length - selectionEnd);
      const behind = start + others.length;
      const places = placesInOtherCase(before, now);
      text.selectionStart = places?.[selectionStart] ?? behind;
      text.selectionEnd = places?.[selectionEnd] ?? behind;
      // Who takes back the first words of a new text begins anew.
      if (text.text === NEW_TEXT) text.selectAll();
      text._updateTextarea();
    }
    const letters = typedMeanwhile();
    if (letters && isBeingTyped(text)) type(text, letters);
  };
}

/** Letters along a curve are typed beside the page. */
const canBeTyped = (object?: PageObject): object is model.IText => object !== undefined && "enterEditing" in object;

/** As by the keyboard. */
function type({ hiddenTextarea }: model.IText, letters: string): void {
  const field = hiddenTextarea!;
  field.setRangeText(letters, field.selectionStart, field.selectionEnd, "end");
  field.dispatchEvent(new InputEvent("input"));
}
