/** Held modifiers, in the order mod, shift, alt, and the physical key, joined by "+": "mod+shift+KeyZ". */
export type KeyCombo = string;

export interface Keys {
  /** Command on Apple systems, Control elsewhere. */
  mod: boolean;
  shift: boolean;
  alt: boolean;
  code: string;
}

export const IS_MAC = /Mac|iPhone|iPad/.test(globalThis.navigator?.platform ?? "");

const KEY_TEXTS: Record<string, string> = {
  BracketLeft: "[", BracketRight: "]", Minus: "−", Equal: "+", Slash: "/", Comma: ",", Period: ".", Semicolon: ";",
  ArrowLeft: "←", ArrowRight: "→", ArrowUp: "↑", ArrowDown: "↓", Escape: "Esc", NumpadAdd: "+", NumpadSubtract: "−",
};

export const modifierTexts = (mac: boolean) => (mac ? { mod: "⌘", shift: "⇧", alt: "⌥" } : { mod: "Ctrl+", shift: "Shift+", alt: "Alt+" });

export function keyText(code: string, mac: boolean): string {
  if (code === "Backspace" && mac) return "⌫";
  return KEY_TEXTS[code] ?? code.replace(/^(Key|Digit)(?=.$)|^Numpad/, "");
}

export function parseCombo(combo: KeyCombo): Keys {
  const pieces = combo.split("+");
  return { mod: pieces.includes("mod"), shift: pieces.includes("shift"), alt: pieces.includes("alt"), code: pieces.at(-1) ?? "" };
}

export function formatCombo({ mod, shift, alt, code }: Keys): KeyCombo {
  return [mod && "mod", shift && "shift", alt && "alt", code].filter(Boolean).join("+");
}

/** The signs of the built-in commands, by the key that has them on the keyboard that the commands were made for. */
const PRINTED: Record<string, string> = { "?": "Slash", "+": "Equal", "-": "Minus", "[": "BracketLeft", "]": "BracketRight", ";": "Semicolon" };
/** Those that need no Shift there. Where a keyboard asks for it, it belongs to the sign. */
const UNSHIFTED = /^[-[\];]$/;

/** The physical key, except for letters and these signs: a command belongs to what is printed on the key, wherever a keyboard has it. */
const codeOf = ({ key, code }: Pick<KeyboardEvent, "key" | "code">): string => {
  // The number pad has the same signs, and keys of its own.
  if (code.startsWith("Numpad")) return code;
  return /^[a-z]$/i.test(key) ? `Key${key.toUpperCase()}` : PRINTED[key] ?? code;
};

/** What a key press holds down; null while only modifiers are pressed. */
export function comboFromEvent(event: KeyboardEvent, mac = IS_MAC): KeyCombo | null {
  if (/^(Meta|Control|Shift|Alt)(Left|Right)?$/.test(event.code)) return null;
  const shift = event.shiftKey && (event.code.startsWith("Numpad") || !UNSHIFTED.test(event.key));
  return formatCombo({ mod: mac ? event.metaKey : event.ctrlKey, shift, alt: event.altKey, code: codeOf(event) });
}

/** A combination as the person reads it: "⇧⌘Z" or "Ctrl+Shift+Z". */
export function comboLabel(combo: KeyCombo, mac = IS_MAC): string {
  const keys = parseCombo(combo);
  const texts = modifierTexts(mac);
  const order = mac ? (["alt", "shift", "mod"] as const) : (["mod", "shift", "alt"] as const);
  return order.filter((name) => keys[name]).map((name) => texts[name]).join("") + keyText(keys.code, mac);
}
