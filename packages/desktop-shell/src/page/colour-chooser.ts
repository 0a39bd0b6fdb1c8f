import type { PortClient } from "./port";

/**
 * The second press of a double click on a swatch closes the chooser that the first one opened, and the page hears nothing of it.
 * It is opened again, which the browser allows the shell only. Runs in pages, as text: it may use nothing from outside itself.
 */
export function colourChooser(port: PortClient): () => void {
  let swatch: HTMLInputElement;
  let check = 0;
  addEventListener("click", ({ target, detail }) => {
    // Keys click without a count.
    if (detail === 0 || !(target instanceof HTMLInputElement) || target.type !== "color") return;
    swatch = target;
    check = window.setTimeout(() => swatch.matches(":open") || port.tell("chooser", ""), 500);
  });
  // By then, somebody has chosen already, or gone on.
  for (const type of ["input", "keydown", "pointerdown"]) addEventListener(type, () => clearTimeout(check), true);
  return () => swatch.showPicker();
}
