import type { PortClient } from "./port";

/** Tells the shell of the colour behind the page, for its next start. Runs in pages, as text: it may use nothing from outside itself. */
export function tellBackground(port: PortClient): void {
  let told = "";
  const tell = () => {
    const colour = getComputedStyle(document.body).backgroundColor.match(/[\d.]+/g)!.join();
    if (colour !== told) port.tell("background", (told = colour));
  };
  addEventListener("load", () => {
    tell();
    new MutationObserver(tell).observe(document.documentElement, { attributes: true });
  });
}
