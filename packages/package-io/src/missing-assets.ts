/*
 * Walks every value nested in the pages, then the font table, then the soundtrack, and collects
 * into one set the references without a file. The set keeps the order in which they were first
 * met.
 */
import type { AssetRef } from "@wenucraft/design-format";
import type { PackageContents } from "./package";

/** The package references that the document holds and the package lacks, each once. */
export function findMissingAssets({ document, assets }: Pick<PackageContents, "document" | "assets">): AssetRef[] {
  const missing = new Set<AssetRef>();
  const check = (value: unknown): void => {
    // Other strings, such as texts and web addresses, are no package references. Fonts skip this
    // test below: whatever their table names must be in the package.
    if (typeof value === "string" && value.startsWith("assets/") && !assets.has(value)) missing.add(value);
  };
  const visit = (node: unknown): void => {
    if (typeof node === "object" && node !== null) Object.values(node).forEach(visit);
    else check(node);
  };
  visit(document.pages);
  for (const ref of Object.values(document.fonts ?? {})) if (!assets.has(ref)) missing.add(ref);
  check(document.music?.url);
  return [...missing];
}
