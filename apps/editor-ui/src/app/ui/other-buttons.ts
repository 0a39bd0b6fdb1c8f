/**
 * A hand that drags may touch another button, too. While the left one is held, nothing hears of the others:
 * their release would end the drag halfway, and a menu would open under the hand.
 */
export function holdBackOtherButtons(window: Window): void {
  for (const type of ["mousedown", "mouseup", "contextmenu"] as const) {
    window.addEventListener(type, (event) => {
      // On a Mac, the left one opens menus as well.
      if (event.button === 0 || !(event.buttons & 1)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    }, true);
  }
}

/** Beside the window, the release of another button takes the mouse from the page: that the left one was let go, it only sees once the mouse is back. */
export function makeUpMissedReleases(window: Window): void {
  for (const [kind, Release] of [["pointer", PointerEvent], ["mouse", MouseEvent]] as const) {
    let isHeld = false;
    window.addEventListener(`${kind}down`, ({ buttons }) => (isHeld = buttons === 1), true);
    // What is carried away by the browser itself ends the pointer's way at once.
    for (const end of [`${kind}up`, "pointercancel"] as const) window.addEventListener(end, () => (isHeld = false), true);
    window.addEventListener(`${kind}move`, (event) => {
      if (isHeld && !(event.buttons & 1)) event.target!.dispatchEvent(new Release(`${kind}up`, event));
    }, true);
  }
}
