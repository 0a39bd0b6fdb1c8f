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
