import type { DesignDocument, ManagedFontId } from "./document";
import { walkTexts } from "./records";

/** The font names of a `fontFamily` value, without their quotes. */
export function parseFontStack(family: string | null | undefined): string[] {
  return (family ?? "")
    .split(",")
    .map((entry) => entry.trim().replace(/^["']/, "").replace(/["']$/, ""))
    .filter((entry) => entry !== "");
}

export function isManagedFont(name: string): boolean {
  return /^zunfont[0-9a-f]{24}$/i.test(name);
}

/** The managed fonts that the pages' texts name, each once, in order of first use. */
export function collectFontIds(doc: Partial<DesignDocument>): ManagedFontId[] {
  const ids = new Set<ManagedFontId>();
  walkTexts(doc.pages, (_owner, key, value) => {
    if (key === "fontFamily") for (const name of parseFontStack(value)) if (isManagedFont(name)) ids.add(name);
  });
  return [...ids];
}

/** Moves texts to other managed ids in place and answers how many `fontFamily` values changed. */
export function rewriteFontIds(doc: Partial<DesignDocument>, mapping: ReadonlyMap<ManagedFontId, ManagedFontId>): number {
  let count = 0;
  walkTexts(doc.pages, (owner, key, value) => {
    if (key !== "fontFamily") return;
    const names = parseFontStack(value);
    const renamed = names.map((name) => (isManagedFont(name) && mapping.get(name)) || name);
    if (renamed.some((name, index) => name !== names[index])) {
      owner[key] = renamed.join(",");
      count += 1;
    }
  });
  return count;
}
