import type { MessageBoxOptions } from "../types";
import type { Surface } from "./surface";

export type ShowMessageBox = (options: MessageBoxOptions) => Promise<number>;

/** Runs in pages, as text: it may use nothing from outside itself. */
export function messageBoxes(surface: Surface): ShowMessageBox {
  const element = (tag: string, className: string, text = "") => Object.assign(document.createElement(tag), { className, textContent: text });

  return ({ kind = "info", title, message, detail, buttons, defaultButton = 0, cancelButton = buttons.length - 1 }) =>
    new Promise((resolve) => {
      const panel = document.createElement("dialog");
      panel.className = `box ${kind}`;
      panel.role = "alertdialog";
      panel.ariaLabel = title ?? message;
      const texts = [element("h2", "message", message), element("p", "detail", detail)];
      panel.ariaDescribedByElements = texts;
      const actions = element("div", "actions");
      const opened = performance.now();
      const choices = buttons.map((label, index) => {
        const button = element("button", "", label) as HTMLButtonElement;
        // The second click of a double click, on what opened the box, is no answer. Keys click without a count.
        button.onclick = (click) => {
          if (click.detail === 0 || click.timeStamp - opened > 400) answer(index);
        };
        return button;
      });
      // The main action stands last, except where the safe way out is the one that Enter takes.
      const main = choices[defaultButton]!;
      choices[cancelButton]!.className = "cancel";
      const cautious = defaultButton === cancelButton;
      if (!cautious) main.className = "main";
      actions.append(...choices.filter((button) => cautious || button !== main), ...(cautious ? [] : [main]));
      panel.append(...texts, actions);
      panel.oncancel = (event) => {
        event.preventDefault();
        answer(cancelButton);
      };

      const close = surface.show(panel, (event) => {
        // Held down since before the box was there, a key is no answer.
        if (event.repeat) return event.preventDefault();
        const shown = [...actions.children] as HTMLElement[];
        const at = shown.findIndex((button) => button.matches(":focus"));
        // Left to the browser, Tab would leave the page after the last button.
        const step = { ArrowRight: 1, ArrowLeft: -1, Tab: event.shiftKey ? -1 : 1 }[event.key];
        if (event.key === "Escape") answer(cancelButton);
        else if (event.key === "Enter" && at < 0) answer(defaultButton);
        else if (step) shown.at((at + step) % shown.length)!.focus();
        else return;
        event.preventDefault();
      });
      main.focus();

      function answer(index: number): void {
        close();
        resolve(index);
      }
    });
}
