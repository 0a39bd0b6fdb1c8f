import { existsSync } from "node:fs";
import { sep } from "node:path";
import type { Vault } from "@wenucraft/vault";

/** The address at which pages load a file of the library, given its path inside it. */
export const libraryUrl = (path: string) => `wenu://vault/${path.replaceAll(sep, "/")}`;

/** The address of the file that a reference names; null when the library doesn't hold it, or when it has been deleted behind its back. */
export function assetUrl(vault: Vault, ref: string): string | null {
  const path = vault.resolve(ref);
  return path === null || !existsSync(path) ? null : libraryUrl(path.slice(vault.root.length + 1));
}
