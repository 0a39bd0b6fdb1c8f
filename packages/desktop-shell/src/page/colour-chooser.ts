import type { PortClient } from "./port";

/**
 * The second press of a double click on a swatch closes the chooser that the first one opened, and the page hears nothing of it.
 * It is opened again, which the browser allows the shell only. Runs in pages, as text: it may use nothing from outside itself.
 */
export function colourChooser(port: PortClient): () => void {
  let swatch: HTMLInputElement;
  let check = 0;
  const look = (left: number): void => {
    if (!swatch.matches(":open")) check = window.setTimeout(openAgain, 200);
    else if (left > 0) check = window.setTimeout(look, 50, left - 50);
  };
  // A press beside the chooser closes it, too.
  const openAgain = () => swatch.matches("input:hover") && port.tell("chooser", "");

  addEventListener("click", ({ target, detail }) => {
    // Keys click without a count.
    if (detail === 0 || !(target instanceof HTMLInputElement) || target.type !== "color") return;
    swatch = target;
    check = window.setTimeout(look, 50, 450);
  });
  // By then, somebody has chosen already, or gone on. Of a key that closes the chooser, the page hears the end.
  for (const type of ["input", "keydown", "keyup", "pointerdown"]) addEventListener(type, () => clearTimeout(check), true);
  return () => swatch.showPicker();
}
