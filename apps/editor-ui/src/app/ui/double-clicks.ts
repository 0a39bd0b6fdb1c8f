const CONTROL = "button, option, select, label, input:not([type=checkbox])";
/** What a second press would undo, or do again where nobody sees it: `data-once` marks a button, or all within. */
const ONCE = "select, [aria-expanded], [aria-pressed], label:has(> [type=checkbox]), [data-once], [data-once] button";
/** How far a hand may shake, in pixels. */
const NEAR = 6;

/**
 * Many people double-click everything. The first click may have put something else under the pointer:
 * the second press counts only on what the first one hit. Whoever presses on means it.
 */
export function holdBackStrayPresses(page: Document): void {
  let last: MouseEvent | null = null;
  let count = 0;
  let hit: Element;
  let place = "";
  let isHeard = false;
  let stray = false;

  const judge = (press: MouseEvent) => {
    const pressed = controlAt(press.target as Element);
    count = last && goesOn(press, last) ? count + 1 : 1;
    last = press;
    if (count === 1) [hit, place] = [pressed, placeOf(pressed)];
    // As to clear a list, where the next row comes under the pointer.
    const isNext = count > 2 && !hit.isConnected && pressed.isEqualNode(hit);
    // A panel that opens for what was clicked moves the page.
    const isMoved = pressed.matches("canvas") && placeOf(pressed) !== place;
    stray = pressed === hit ? count === 2 && (isMoved || pressed.matches(ONCE)) : !isNext;
  };
  page.addEventListener("mousedown", (press) => {
    // Beside the page, the board hands a press on to the canvas.
    if (!press.isTrusted) return;
    judge(press);
    isHeard = true;
  }, true);
  // On what is disabled a press isn't heard, but its end is, if the first click is done by then.
  page.addEventListener("mouseup", (press) => {
    if (press.isTrusted && press.detail > 0 && !isHeard) judge(press);
    isHeard = false;
  }, true);
  for (const type of ["mousedown", "mouseup", "click", "dblclick"] as const) {
    page.addEventListener(type, (event) => {
      // Keys and scripts click without a press.
      if (!stray || event.detail === 0) return;
      // The page hears of a press and its release, or of neither: an element would stick to the mouse.
      event.stopImmediatePropagation();
      // What was just clicked may be dragged away at once. The board is draggable for its words alone.
      if (type !== "mousedown" || !(event.target as Element).closest("[draggable=true]:not(canvas)")) event.preventDefault();
    }, true);
  }
  // A hand that shakes begins to drag what it means to click.
  page.addEventListener("dragend", (event) => {
    isHeard = false;
    if (!stray && last && distance(event, last) < NEAR) last.target!.dispatchEvent(new MouseEvent("click", { bubbles: true, cancelable: true }));
  });
  page.addEventListener("dragover", (event) => {
    // What was carried away and comes back isn't clicked.
    if (last && distance(event, last) >= NEAR) last = null;
  });
  page.addEventListener("keydown", (event) => {
    // Whoever types in between presses anew.
    last = null;
    // Held down, Enter would press a button many times a second.
    if (event.repeat && event.key === "Enter" && (event.target as Element).closest("button")) event.preventDefault();
  }, true);
}

const placeOf = (element: Element) => JSON.stringify(element.getBoundingClientRect());
const controlAt = (target: Element) => target.closest(CONTROL) ?? target;
const distance = (a: MouseEvent, b: MouseEvent) => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY);

/**
 * Whether a press follows another in the same place, quickly. The browser's own count begins again after three and where a hand shook,
 * and goes on from presses that close a colour chooser, which the page doesn't hear.
 */
function goesOn(press: MouseEvent, last: MouseEvent): boolean {
  const moved = distance(press, last);
  const isOneMore = (last.detail === 3 || moved > 0) && press.timeStamp - last.timeStamp < 500;
  return moved < NEAR && (press.detail > 1 || isOneMore);
}
