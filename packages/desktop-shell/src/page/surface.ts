/** Where the shell draws its menus and boxes: above the page, out of its scripts' reach. */
export interface Surface {
  /** Shows a panel that takes every key until the function that is answered closes it. */
  show(panel: HTMLDialogElement, onKey: (event: KeyboardEvent) => void): () => void;
  /** The keys go to the uppermost panel; false when none is shown. */
  take(event: KeyboardEvent): boolean;
}

/** Runs in pages, as text: it may use nothing from outside itself. */
export function installSurface(styles: string): Surface {
  const panels: { panel: HTMLDialogElement; onKey: (event: KeyboardEvent) => void }[] = [];
  let root: ShadowRoot | null = null;

  function create(): ShadowRoot {
    const host = document.createElement("div");
    host.style.display = "contents";
    const shadow = host.attachShadow({ mode: "closed" });
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(styles);
    shadow.adoptedStyleSheets = [sheet];
    // A click on a box is no click beside the page's own panels.
    for (const type of ["pointerdown", "pointerup", "mousedown", "mouseup", "click", "dblclick", "contextmenu", "wheel", "focusin"]) {
      host.addEventListener(type, (event) => event.stopPropagation());
    }
    document.documentElement.append(host);
    return shadow;
  }

  return {
    show(panel, onKey) {
      root ??= create();
      const entry = { panel, onKey };
      panels.push(entry);
      root.append(panel);
      panel.showModal();
      return () => {
        panels.splice(panels.indexOf(entry), 1);
        panel.close();
        panel.remove();
      };
    },
    take(event) {
      const entry = panels.at(-1);
      entry?.onKey(event);
      return entry !== undefined;
    },
  };
}
