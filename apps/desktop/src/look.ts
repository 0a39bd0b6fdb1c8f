import type { Look } from "@wenucraft/desktop-shell";

/** Menus and message boxes in the editor page's own colours, whichever theme it has. */
export const LOOK: Look = {
  font: "400 var(--t-body)/20px var(--font)",
  surface: "var(--panel)",
  text: "var(--ink)",
  quietText: "var(--ink-2)",
  line: "var(--line)",
  control: "var(--control)",
  pointed: "var(--control-hover)",
  accent: "var(--accent)",
  accentText: "var(--on-accent)",
  danger: "var(--danger)",
  focus: "var(--focus)",
  scrim: "var(--scrim)",
  shadow: "var(--shadow-sheet)",
};
