import type { Editing } from "../editing/editing";
import { hasCharStyles, isBeingTyped } from "../editing/texts";

/** Remembers what is selected, and where in it somebody types, until the page was loaded anew and has other objects. */
export function holdSelection({ active, eachTarget, find, select }: Editing): () => void {
  const ids = eachTarget().map(({ id }) => id);
  const object = active();
  const typing = isBeingTyped(object) ? { text: object.text, start: object.selectionStart, end: object.selectionEnd } : null;

  return () => {
    const objects = ids.flatMap((id) => (id && find(id)) || []).filter(({ visible }) => visible);
    select(objects);
    const [text] = objects;
    if (!typing || !hasCharStyles(text)) return;
    text.enterEditing();
    const end = Math.min(typing.end, text.graphemeSplit(text.text).length);
    // In other words, the next letter would take the place of letters that nobody selected.
    text.selectionStart = text.text === typing.text ? typing.start : end;
    text.selectionEnd = end;
    text._updateTextarea();
  };
}
