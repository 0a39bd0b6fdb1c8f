import { existsSync } from "node:fs";
import { sep } from "node:path";
import type { Vault } from "@wenucraft/vault";
import { isEndlessDrawing } from "../files/endless-drawing";

/** The address at which pages load a file of the library, given its path inside it. */
export const libraryUrl = (path: string) => `wenu://vault/${IS_PLAIN.test(path) ? path : path.split(sep).map(encodeURIComponent).join("/")}`;

/** Nearly all are: encoding each would take as long as looking it up. */
const IS_PLAIN = /^[\w./-]+$/;

/** The address of the file that a reference names; null when the library doesn't hold it, or when it has been deleted behind its back. */
export const assetUrl = (vault: Vault, ref: string): string | null => assetUrls(vault, [ref]).get(ref) ?? null;

export function assetUrls(vault: Vault, refs: string[]): Map<string, string | null> {
  // Asking the database and the disk in turns takes longer.
  const paths = [...new Set(refs)].map((ref) => [ref, vault.pathOf(ref)] as const);
  return new Map(paths.map(([ref, path]) => [ref, path !== null && canBeShown(vault.root + sep + path) ? libraryUrl(path) : null]));
}

const canBeShown = (file: string) => existsSync(file) && !isEndlessDrawing(file);
