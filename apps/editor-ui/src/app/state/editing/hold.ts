import type { Editing, PageObject } from "./editing";

/**
 * For what arrives late for an element: finds it again, since undo replaces the objects of a page.
 * The finder answers null when the element is gone, and rejects when another page was opened.
 */
export function holdOnto(editing: Editing, object: PageObject): () => Promise<PageObject | null> {
  const page = editing.store.pageKey();
  return async () => {
    const canvas = await editing.ready(page);
    if (object.id) return editing.find(object.id);
    return canvas?.getObjects().includes(object) ? object : null;
  };
}
