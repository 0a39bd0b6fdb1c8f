/*
 * Builds the style sheet for menus, message boxes and the waiting panel as one text. The caller's
 * look is laid over defaults taken mostly from the system's colours, and the values go into the
 * rules as they are. The selectors rely on the classes, roles and ARIA attributes that the menu
 * and the message box set, so a change on one side needs the other.
 */
import type { Look } from "../types";

/**
 * `Required` makes the compiler ask for a default for each field, as a missing one would end up as
 * the word "undefined" in a rule. Keywords such as `Canvas` follow the colour scheme in use.
 */
const SYSTEM_LOOK: Required<Look> = {
  font: "13px/20px system-ui",
  surface: "Canvas",
  text: "CanvasText",
  quietText: "GrayText",
  line: "color-mix(in srgb, CanvasText 20%, Canvas)",
  control: "ButtonFace",
  pointed: "color-mix(in srgb, CanvasText 12%, Canvas)",
  accent: "AccentColor",
  accentText: "AccentColorText",
  danger: "#c33",
  focus: "Highlight",
  scrim: "rgb(0 0 0 / .4)",
  shadow: "0 12px 32px rgb(0 0 0 / .35)",
};

/** How menus and boxes look. The page's own style sheets don't reach them, but its variables do. */
export function surfaceStyles(look: Look = {}): string {
  // The later spread wins, field by field: a look with only `accent` keeps all other defaults.
  // Leave a field out rather than setting it to undefined, which would cover the default.
  const { font, surface, text, quietText, line, control, pointed, accent, accentText, danger, focus, scrim, shadow } = { ...SYSTEM_LOOK, ...look };
  // `.menus` fills the window, so a press beside the lists hits the panel itself, which is how the
  // menu knows to close. The 8 pixels taken off a list's height are the 4 that its placement keeps
  // free above and below: in a window 600 high, a long list gets 592 and scrolls.
  return `
    * { box-sizing: border-box; margin: 0; }
    dialog { border: 0; padding: 0; color: ${text}; font: ${font}; cursor: default; user-select: none; text-rendering: geometricPrecision; }
    dialog::backdrop { background: none; }
    :focus-visible { outline: 2px solid ${focus}; outline-offset: 1px; }

    .box { margin: auto; width: 380px; max-width: calc(100vw - 32px); max-height: calc(100vh - 32px); overflow: auto; padding: 20px 20px 16px; border-radius: 12px; background: ${surface}; box-shadow: ${shadow}; }
    .box::backdrop, .wait::backdrop { background: ${scrim}; }
    .message { font-size: 15px; font-weight: 600; overflow-wrap: anywhere; }
    .detail { margin-top: 6px; color: ${quietText}; overflow-wrap: anywhere; }
    .detail:empty { display: none; }
    .actions { display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 8px; margin-top: 20px; }
    button { min-width: 76px; height: 28px; padding: 0 12px; border: 0; border-radius: 6px; background: ${control}; color: inherit; font: inherit; }
    button:hover { background: ${pointed}; }
    button.main { background: ${accent}; color: ${accentText}; font-weight: 600; }
    .warning button:not(.main, .cancel):hover { color: ${danger}; }

    .menus { position: fixed; inset: 0; width: 100vw; height: 100vh; max-width: none; max-height: none; overflow: hidden; background: none; outline: none; }
    [role=menu] { position: absolute; min-width: 180px; max-height: calc(100vh - 8px); overflow: auto; padding: 4px; border-radius: 8px; background: ${surface}; box-shadow: ${shadow}; }
    [role=menuitem] { display: flex; justify-content: space-between; gap: 24px; padding: 3px 10px; border-radius: 5px; outline: none; white-space: nowrap; }
    [role=menuitem]:focus, [aria-expanded] { background: ${pointed}; }
    [aria-disabled] { opacity: .42; }
    [aria-haspopup]::after { content: "›"; }
    [role=separator] { height: 1px; margin: 4px 10px; background: ${line}; }
    kbd { color: ${quietText}; font: inherit; }

    .wait { width: 0; height: 0; background: none; outline: none; }
  `;
}
