import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { isDeepStrictEqual } from "node:util";
import type { DesignName } from "./asset-lists";
import { Designs, type StoredDesign } from "./designs";
import type { FileChanges } from "./file-changes";

/** What a person made of a design outlives the package that takes its place. */
export class OwnWork extends Designs {
  /**
   * The stored design, if it was worked on since it came in, and whether the package holds the same. One that came in as
   * a friend's answer and is newer than the package, such as an old backup, counts as well.
   */
  protected ownWork(id: string, packaged: { text: string; modifiedAt: string }, hasUnsavedWork: boolean): { design: StoredDesign; isPackaged: boolean } | null {
    const wasSaved = this.s("SELECT 1 FROM designs WHERE id = ? AND modified_at >= imported_at").get(id);
    try {
      const design = this.get(id)!;
      // Exports leave some fonts out.
      const isPackaged = isDeepStrictEqual({ ...design.document, fonts: null }, { ...JSON.parse(packaged.text), fonts: null });
      const isNewer = !isPackaged && design.manifest.modifiedAt > packaged.modifiedAt;
      return wasSaved || hasUnsavedWork || isNewer ? { design, isPackaged } : null;
    } catch {
      // A damaged design is put right by the package.
      return null;
    }
  }

  /** Two people who send each other a design keep a copy with each turn: the name says which. */
  nameBeside(id: string): string {
    const copy = `${this.row(id)?.name} copy`;
    const isTaken = (name: string) => this.s("SELECT 1 FROM designs WHERE name = ?").get(name) !== undefined;
    let name = copy;
    for (let count = 2; isTaken(name); count += 1) name = `${copy} ${count}`;
    return name;
  }

  /** Call it while the design is still there; the copy comes with its terms, too. */
  protected keepBeside(files: FileChanges, design: StoredDesign, now: string): DesignName {
    const copy = this.copyDesign(files, design, now, this.nameBeside(design.row.id));
    const terms = join(this.root, "designs", design.row.id, "license.json");
    if (existsSync(terms)) files.write(join("designs", copy.id, "license.json"), readFileSync(terms));
    return copy;
  }
}
