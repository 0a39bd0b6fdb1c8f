/** What a key press carries besides its physical code. */
export interface Key {
  code: string;
  key: string;
  keyCode: number;
  /** The character it types. */
  text?: string;
}

const NAMED: Record<string, [key: string, keyCode: number, text?: string]> = {
  Enter: ["Enter", 13, "\r"],
  Tab: ["Tab", 9],
  Space: [" ", 32, " "],
  Backspace: ["Backspace", 8],
  Delete: ["Delete", 46],
  Insert: ["Insert", 45],
  Escape: ["Escape", 27],
  Home: ["Home", 36],
  End: ["End", 35],
  PageUp: ["PageUp", 33],
  PageDown: ["PageDown", 34],
  ArrowLeft: ["ArrowLeft", 37],
  ArrowUp: ["ArrowUp", 38],
  ArrowRight: ["ArrowRight", 39],
  ArrowDown: ["ArrowDown", 40],
  ContextMenu: ["ContextMenu", 93],
  AltLeft: ["Alt", 18],
  ControlLeft: ["Control", 17],
  ShiftLeft: ["Shift", 16],
  MetaLeft: ["Meta", 91],
};

/** Unshifted and shifted characters of the keys that stand for signs, with their codes. */
const SIGNS: Record<string, [plain: string, shifted: string, keyCode: number]> = {
  Minus: ["-", "_", 189],
  Equal: ["=", "+", 187],
  BracketLeft: ["[", "{", 219],
  BracketRight: ["]", "}", 221],
  Backslash: ["\\", "|", 220],
  Semicolon: [";", ":", 186],
  Quote: ["'", '"', 222],
  Backquote: ["`", "~", 192],
  Comma: [",", "<", 188],
  Period: [".", ">", 190],
  Slash: ["/", "?", 191],
};

const DIGITS = ")!@#$%^&*(";

/** The key of a physical code on a keyboard with the common layout. */
export function keyOf(code: string, shift: boolean): Key {
  const named = NAMED[code];
  if (named) return { code, key: named[0], keyCode: named[1], text: named[2] };
  const sign = SIGNS[code];
  if (sign) return typed(code, shift ? sign[1] : sign[0], sign[2]);
  const [, kind, name = ""] = /^(Key|Digit|F)([A-Z]|\d+)$/.exec(code) ?? [];
  if (kind === "Key") return typed(code, shift ? name : name.toLowerCase(), name.charCodeAt(0));
  if (kind === "Digit") return typed(code, shift ? DIGITS[Number(name)]! : name, name.charCodeAt(0));
  if (kind === "F") return { code, key: code, keyCode: 111 + Number(name) };
  throw new Error(`There is no key ${code}.`);
}

const typed = (code: string, key: string, keyCode: number): Key => ({ code, key, keyCode, text: key });
