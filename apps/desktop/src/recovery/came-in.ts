import type { DesignDocument } from "@wenucraft/design-format";
import type { Vault } from "@wenucraft/vault";
import { clearRecovery } from "./recovery-files";

/**
 * A package may take a design's place while the editor shows that one. A save then puts the former design back, and the
 * one that came in stays beside it, as a copy.
 */
export class CameIn {
  /** Designs that the editor hasn't shown since they came in. */
  private readonly unseen = new Set<string>();
  /** By design: the copy that its unsaved work went to, which the editor may still show. */
  private readonly former = new Map<string, string>();
  /** What the editor opened or saved last. */
  private shown: { id: string; document: DesignDocument } | null = null;

  constructor(private readonly vault: Vault) {}

  replaced(id: string, former: string | undefined): void {
    this.unseen.add(id);
    if (former) this.former.set(id, former);
  }

  isUnseen(id: string): boolean {
    return this.unseen.has(id);
  }

  /** The editor opens the design; `isFormer` where that is unsaved work on one that a package has replaced. */
  opens(id: string, { isFormer = false } = {}): void {
    if (isFormer) this.unseen.add(id);
    else this.unseen.delete(id);
    this.former.delete(id);
  }

  shows(id: string, document: DesignDocument): void {
    this.shown = { id, document };
  }

  /** What the editor still shows of a design that a package has replaced. */
  shownFormer(id: string): DesignDocument | undefined {
    return this.shown?.id === id && this.unseen.has(id) ? this.shown.document : undefined;
  }

  /** Call it before a save; answers the copy. Where the disk is full, the next save makes it. */
  keepBeside(id: string): string | null {
    if (!this.unseen.has(id)) return null;
    const copy = this.vault.duplicate(id, this.vault.nameBeside(id));
    this.unseen.delete(id);
    return copy;
  }

  /** What the editor shows was saved or given up. */
  clearUnsavedWork(id: string): void {
    clearRecovery(this.vault, id);
    const former = this.former.get(id);
    if (former) clearRecovery(this.vault, former);
    this.former.delete(id);
  }
}
