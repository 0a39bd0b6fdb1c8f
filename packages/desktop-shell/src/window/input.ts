/*
 * Turns mouse, wheel, key and text calls into the browser's input commands over one session. Calls
 * share a single piece of state, the mouse button held down; all else comes from the arguments.
 */
import type { Session } from "../browser/connection";
import type { Input, Modifier } from "../types";
import { keyOf } from "./keys";

const BITS: Record<Modifier, number> = { alt: 1, control: 2, meta: 4, shift: 8 };
const MOUSE = { move: "mouseMoved", down: "mousePressed", up: "mouseReleased" } as const;
/** Editing that the browser does on its own for a real keyboard, but not for a key sent to it. */
const EDITING: Record<string, string> = { KeyA: "selectAll", KeyC: "copy", KeyX: "cut", KeyV: "paste", KeyZ: "undo", KeyY: "redo" };

export function windowInput(session: Session): Input {
  // Set by "down" and cleared by "up", so that a move between them carries the button and the page
  // sees a drag.
  let pressed: "left" | "right" | "middle" | "none" = "none";
  return {
    async mouse({ type, x, y, button = "left", clickCount = 1, modifiers }) {
      if (type === "down") pressed = button;
      const moving = type === "move";
      const sent = session.send("Input.dispatchMouseEvent", {
        type: MOUSE[type], x, y, button: moving ? pressed : button, clickCount: moving ? 0 : clickCount, modifiers: bits(modifiers),
      });
      // Cleared before the wait, so a move called straight after doesn't carry the button any
      // more.
      if (type === "up") pressed = "none";
      await sent;
    },
    async wheel({ x, y, deltaX = 0, deltaY = 0, modifiers }) {
      await session.send("Input.dispatchMouseEvent", { type: "mouseWheel", x, y, deltaX, deltaY, modifiers: bits(modifiers) });
    },
    async key(code, modifiers = []) {
      const { keyCode, text, ...key } = keyOf(code, modifiers.includes("shift"));
      const event = { ...key, windowsVirtualKeyCode: keyCode, modifiers: bits(modifiers) };
      const command = modifiers.includes("control") || modifiers.includes("meta");
      const editing = command ? (code === "KeyZ" && modifiers.includes("shift") ? "redo" : EDITING[code]) : undefined;
      const types = command || modifiers.includes("alt") ? undefined : text;
      // With control, alt or meta no character is typed and the press goes as `rawKeyDown`.
      // Control with KeyC sends the command "copy"; KeyZ with shift too sends "redo".
      await session.send("Input.dispatchKeyEvent", { type: types ? "keyDown" : "rawKeyDown", ...event, text: types, commands: editing ? [editing] : [] });
      await session.send("Input.dispatchKeyEvent", { type: "keyUp", ...event });
    },
    async text(text) {
      await session.send("Input.insertText", { text });
    },
  };
}

function bits(modifiers: Modifier[] = []): number {
  // Control and shift give 2 | 8 = 10; a modifier named twice counts once.
  return modifiers.reduce((sum, name) => sum | BITS[name], 0);
}
