/** Whether key presses there belong to a field and not to the editor. */
export function isField(target: EventTarget | null): target is HTMLElement {
  return target instanceof HTMLElement && (target.isContentEditable || ["INPUT", "TEXTAREA", "SELECT"].includes(target.tagName));
}

/** Whether a drop-down list is open there: Escape closes it before anything around it. */
export const isOpenList = (target: EventTarget | null): boolean => target instanceof Element && target.closest("select:open") !== null;

/** A field that shows the text of an element: what is typed there is on the page at once. */
export const isPageField = (target: EventTarget | null): target is HTMLTextAreaElement => target instanceof HTMLTextAreaElement && target.hasAttribute("data-on-page");

/** The hidden field through which a text on the canvas is typed. */
export const isCanvasField = (target: EventTarget | null): boolean => target instanceof HTMLElement && target.hasAttribute("data-fabric");
