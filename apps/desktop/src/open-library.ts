import { Vault } from "@wenucraft/vault";
import { inWords } from "./channels/in-words";
import { Told } from "./told";

/** Built for another Node.js than the one that runs. */
const WRONG_BUILD = /NODE_MODULE_VERSION|ERR_DLOPEN_FAILED|different Node\.js version|invalid ELF header/;

export function openLibrary(folder: string): Vault {
  try {
    return Vault.open(folder);
  } catch (error) {
    return cannotOpen(error);
  }
}

export function cannotOpen(error: unknown): never {
  const { message } = inWords(error);
  const advice = WRONG_BUILD.test(message) ? "\nRun: npm rebuild better-sqlite3" : "";
  throw new Told(`Cannot open vault: ${message.split("\n")[0]}${advice}`);
}

/** Links to files that documents no longer name would keep those files for ever. */
export function releaseStaleLinks(vault: Vault): void {
  try {
    const { designs, unlinked } = vault.pruneAssetLinks();
    if (unlinked > 0) console.log(`library: released ${unlinked} stale picture link(s) across ${designs} design(s)`);
  } catch (error) {
    console.warn(`could not tidy the picture links: ${(error as Error).message}`);
  }
}
