import { mkdirSync } from "node:fs";
import { join, resolve } from "node:path";
import { withSpareRoom } from "./full-disk";
import { Packages } from "./packages";

/**
 * A person's library: one folder with a database, every picture and font stored once, and a folder for each design.
 * One process opens it once; its operations stand, by subject, in the classes below this one.
 */
export class Vault extends Packages {
  static open(folder: string): Vault {
    const root = resolve(folder);
    return withSpareRoom(root, () => Vault.openIn(root));
  }

  private static openIn(root: string): Vault {
    for (const name of ["designs", "assets", "thumbnails"]) mkdirSync(join(root, name), { recursive: true });
    const vault = new Vault(root);
    try {
      vault.settleFiles();
      vault.backfillFonts();
      vault.markOrvaneFonts();
      // A run that was cut off has left them.
      vault.clearAside();
      return vault;
    } catch (error) {
      vault.db.close();
      throw error;
    }
  }
}
