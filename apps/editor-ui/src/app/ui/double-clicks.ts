const CONTROL = "button, option, select, label, input:not([type=checkbox])";
/** What a second press would undo, or do again where nobody sees it: `data-once` marks a button, or all within. */
const ONCE = "select, [aria-expanded], [aria-pressed], label:has(> [type=checkbox]), [data-once], [data-once] button";

/**
 * Many people double-click everything. The first click may have put something else under the pointer:
 * the second press counts only on what the first one hit.
 */
export function holdBackStrayPresses(page: Document): void {
  let hit: Element | null = null;
  let stray = false;
  const controlAt = (target: Element) => target.closest(CONTROL) ?? target;

  page.addEventListener("mousedown", ({ target, detail, isTrusted }) => {
    // Beside the page, the board hands a press on to the canvas.
    if (!isTrusted) return;
    const pressed = controlAt(target as Element);
    const isFirst = detail < 2 || !hit;
    if (isFirst) hit = pressed;
    // Whoever presses on, as to clear a list, means the next row's button, too.
    const isMeant = detail > 2 ? pressed.isEqualNode(hit) : pressed === hit;
    stray = !isFirst && (!isMeant || pressed.matches(ONCE));
  }, true);
  // The press that closes a colour chooser isn't heard: the next one is the first.
  page.addEventListener("change", ({ target }) => {
    if ((target as Element).matches("[type=color]")) hit = null;
  }, true);
  for (const type of ["mousedown", "mouseup", "click", "dblclick"] as const) {
    page.addEventListener(type, (event) => {
      // Keys and scripts click without a press.
      if (!stray || event.detail === 0) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    }, true);
  }
  // Held down, Enter would press a button many times a second.
  page.addEventListener("keydown", (event) => {
    if (event.repeat && event.key === "Enter" && (event.target as Element).closest("button")) event.preventDefault();
  }, true);
}
