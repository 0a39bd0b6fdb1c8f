import type { PortClient } from "./port";
import type { Surface } from "./surface";

/**
 * The window is no browser's: only keys that edit text do what they do in one. The shell hears of the others, for its menu.
 * Runs in pages, as text: it may use nothing from outside itself.
 */
export function ownKeys(port: PortClient, surface: Surface): void {
  const edits = /^(?:[acxvzy]|Arrow\w+|Home|End|Insert|Delete|Backspace|Enter)$/i;
  const editsWithShift = /^(?:[vz]|Arrow\w+|Home|End|Backspace|Enter)$/i;

  function isForText({ key, code, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): boolean {
    if (/^(?:F\d+|Browser\w+|Launch\w+)$/.test(key) || (shiftKey && key === "Escape")) return false;
    if (!ctrlKey && !metaKey) return !altKey;
    // Where the keyboard has other letters, the browser goes by the key's place.
    const name = key > "~" ? code.replace("Key", "") : key;
    return !altKey && (shiftKey ? editsWithShift : edits).test(name);
  }

  /** Alt pressed and let go alone, or F10, opens the menu. */
  let altAlone = false;
  const openMenu = () => port.tell("menu", "keyboard");

  addEventListener("keydown", (event) => {
    const { key, ctrlKey, metaKey, altKey, shiftKey } = event;
    altAlone = key === "Alt" && !ctrlKey && !metaKey && !shiftKey;
    const forText = event.getModifierState("AltGraph") || isForText(event);
    if (!forText) event.preventDefault();
    if (surface.take(event)) event.stopImmediatePropagation();
    else if (key === "F10" && !shiftKey) openMenu();
    else if (!forText && !event.repeat) {
      const names = [ctrlKey && "Ctrl", metaKey && "Meta", altKey && "Alt", shiftKey && "Shift", key.length === 1 ? key.toUpperCase() : key];
      port.tell("key", names.filter(Boolean).join("+"));
    }
  }, true);
  addEventListener("keyup", ({ key }) => {
    if (key === "Alt" && altAlone) openMenu();
  }, true);
  // Where Alt and the mouse move windows, the page hears of no press, only that the mouse moves.
  for (const type of ["pointerdown", "pointermove", "wheel", "blur"]) addEventListener(type, () => (altAlone = false), { capture: true, passive: true });

  // Where the page has no menu of its own, a right click opens the application's.
  addEventListener("contextmenu", (event) => {
    event.preventDefault();
    let taken = false;
    event.preventDefault = () => void (taken = true);
    const editing = event.composedPath().some((node) => node instanceof HTMLElement && (node.isContentEditable || node.matches("input, textarea")));
    setTimeout(() => taken || port.tell("menu", editing ? "text" : "page"));
  }, true);

  // The browser would zoom the window. It listens always: a busy page hears of the Control key only after the wheel has turned.
  // Scrolling hardly waits for it, since the browser asks for the first turn alone.
  addEventListener("wheel", (event) => {
    if (event.ctrlKey) event.preventDefault();
  }, { capture: true, passive: false });
}
