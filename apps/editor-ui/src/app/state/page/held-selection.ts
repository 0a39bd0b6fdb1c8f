import type { Editing } from "../editing/editing";
import { holdTyping } from "./held-typing";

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
