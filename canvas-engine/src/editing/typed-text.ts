import type { FabricObject, FabricText } from "../model";
import { growAsNeeded } from "../objects/grown-box";
import { pinnedStyles } from "../objects/letter-styles";
import { rewriteText } from "../objects/rewrite-text";

const forced: Record<string, (text: string) => string> = {
  force_lowercase: (text) => text.toLowerCase(),
  force_uppercase: (text) => text.toUpperCase(),
};

/** Words in the letter case that an element keeps whatever is typed. */
export const inForcedCase = ({ zunForceText }: Pick<FabricObject, "zunForceText">, words: string): string => forced[zunForceText ?? ""]?.(words) ?? words;

/** Applies the letter case and the character styles that an element keeps whatever is typed. */
export function applyTypingRules(text: FabricText): boolean {
  const inCase = inForcedCase(text, text.text);
  const styles = pinnedStyles(text);
  if (inCase === text.text && !styles) return false;
  if (styles) text.set({ styles });
  if (inCase !== text.text) growAsNeeded(text, () => rewriteText(text, inCase));
  text.setCoords();
  return true;
}
