import type { PortClient } from "./port";
import type { Surface } from "./surface";

/** Runs in pages, as text: it may use nothing from outside itself. */
export function waiting(port: PortClient, surface: Surface): (on: boolean) => void {
  let dialogs = 0;
  let end = () => {};
  return (on) => {
    dialogs += on ? 1 : -1;
    if (on && dialogs === 1) {
      const panel = document.createElement("dialog");
      panel.className = "wait";
      // The dialog may lie behind this window.
      panel.addEventListener("pointerdown", () => port.tell("wait", ""));
      end = surface.show(panel, (event) => event.preventDefault());
    } else if (dialogs === 0) end();
  };
}
