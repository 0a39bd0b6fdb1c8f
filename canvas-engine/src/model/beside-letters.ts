import type { FabricText } from "fabric";

/** Lines at letters, and colours behind them. */
export const BESIDE_LETTERS = ["textBackgroundColor", "underline", "overline", "linethrough"] as const;
export type BesideLetters = (typeof BESIDE_LETTERS)[number];

export const hasBesideLetters = (text: FabricText, look: BesideLetters): boolean => Boolean(text[look]) || text.styleHas(look);
