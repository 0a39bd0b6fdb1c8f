import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { isDeepStrictEqual } from "node:util";
import type { DesignName } from "./asset-lists";
import { Designs, type StoredDesign } from "./designs";
import type { FileChanges } from "./file-changes";

/** What a person made of a design outlives the package that takes its place. */
export class OwnWork extends Designs {
  /** The stored design, if it was worked on since it came in, and whether the package holds the same. */
  protected ownWork(id: string, packaged: string, hasUnsavedWork: boolean): { design: StoredDesign; isPackaged: boolean } | null {
    const wasSaved = this.s("SELECT 1 FROM designs WHERE id = ? AND modified_at >= imported_at").get(id);
    if (!wasSaved && !hasUnsavedWork) return null;
    try {
      const design = this.get(id)!;
      // Exports leave some fonts out.
      return { design, isPackaged: isDeepStrictEqual({ ...design.document, fonts: null }, { ...JSON.parse(packaged), fonts: null }) };
    } catch {
      // A damaged design is put right by the package.
      return null;
    }
  }

  /** Call it while the design is still there; the copy comes with its terms, too. */
  protected keepBeside(files: FileChanges, design: StoredDesign, now: string): DesignName {
    const copy = this.copyDesign(files, design, now);
    const terms = join(this.root, "designs", design.row.id, "license.json");
    if (existsSync(terms)) files.write(join("designs", copy.id, "license.json"), readFileSync(terms));
    return copy;
  }
}
