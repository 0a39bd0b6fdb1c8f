import type { Editing } from "../editing/editing";
import { hasCharStyles, isBeingTyped } from "../editing/texts";

/** Remembers what is selected, and where in it somebody types, until the page was loaded anew and has other objects. */
export function holdSelection({ active, eachTarget, find, select }: Editing): () => void {
  const ids = eachTarget().map(({ id }) => id);
  const object = active();
  const typing = isBeingTyped(object) ? { letters: object.graphemeSplit(object.text), start: object.selectionStart, end: object.selectionEnd } : null;

  return () => {
    const objects = ids.flatMap((id) => (id && find(id)) || []).filter(({ visible }) => visible);
    select(objects);
    const [text] = objects;
    if (!typing || !hasCharStyles(text)) return;
    const change = endOfChange(typing.letters, text.graphemeSplit(text.text));
    text.enterEditing();
    text.selectionStart = change ?? typing.start;
    text.selectionEnd = change ?? typing.end;
    text._updateTextarea();
  };
}

/** Where one goes on typing: behind what is different now. Null when nothing is. */
function endOfChange(before: string[], now: string[]): number | null {
  const shorter = Math.min(before.length, now.length);
  let start = 0;
  while (start < shorter && before[start] === now[start]) start += 1;
  if (start === before.length && start === now.length) return null;
  let rest = 0;
  while (rest < shorter - start && before.at(-1 - rest) === now.at(-1 - rest)) rest += 1;
  return now.length - rest;
}
