import { Injectable, InjectionToken, inject, signal } from "@angular/core";
import type { DesignListRow, PackageExportReport } from "@wenucraft/bridge";
import { DesignSaver } from "../session/design-saver";
import { DesignSession } from "../session/design-session";
import { StatusLine } from "../session/status-line";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { DesignListing } from "./design-listing";
import { firstFew } from "../ui/first-few";

/** What is said once it is done. */
export interface DesignWords {
  renamed: (name: string) => string;
  duplicated: (name: string) => string;
  deleted: (name: string) => string;
}
/** Without it, as on the library's screen. */
export const DESIGN_WORDS = new InjectionToken<DesignWords>("DESIGN_WORDS");
const WORDS: DesignWords = {
  renamed: (name) => `Renamed to “${name}”`,
  duplicated: (name) => `Duplicated “${name}” — images and fonts are shared, not copied`,
  deleted: (name) => `Deleted “${name}”`,
};

/** What can be done with a design without opening it. */
@Injectable()
export class DesignActions {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly listing = inject(DesignListing);
  private readonly status = inject(StatusLine);
  private readonly saver = inject(DesignSaver);
  private readonly session = inject(DesignSession);
  private readonly words = inject(DESIGN_WORDS, { optional: true }) ?? WORDS;

  /** The design whose name is being typed over. */
  readonly renaming = signal<string | null>(null);

  rename({ id }: DesignListRow): void {
    if (this.platform.renameDesign) this.renaming.set(id);
  }

  /** Enter and leaving the field both end a rename: only the first of them counts. */
  async commitRename({ id, name }: DesignListRow, typed: string): Promise<void> {
    if (this.renaming() !== id) return;
    this.renaming.set(null);
    const renamed = typed.trim();
    if (!renamed || renamed === name) return;
    await this.status.attempt("Rename failed", async () => {
      if (!(await this.saver.rename(id, renamed))) throw new Error(`“${name}” is no longer in the library`);
      this.status.tell(this.words.renamed(renamed));
      await this.listing.refresh();
    });
  }

  async duplicate({ id, name }: DesignListRow): Promise<void> {
    const { duplicateDesign } = this.platform;
    if (!duplicateDesign) return;
    await this.status.attempt("Duplicate failed", async () => {
      await duplicateDesign(id);
      this.status.tell(this.words.duplicated(name));
      await this.listing.refresh();
    });
  }

  /** The main process asks before it deletes. */
  async remove({ id, name }: DesignListRow): Promise<void> {
    await this.status.attempt("Delete failed", async () => {
      if (!(await this.platform.deleteDesign?.(id))?.removed) return;
      this.status.tell(this.words.deleted(name));
      this.session.closeDeleted(id, this.words.deleted(name));
      await this.listing.refresh();
    });
  }

  async exportPackage({ id, name }: DesignListRow): Promise<void> {
    await this.status.attempt("Export failed", async () => {
      const report = await this.platform.exportDesign?.(id);
      if (report) this.status.tell(exportedNotice(name, report));
    });
  }
}

export function exportedNotice(name: string, { fontsOmittedNames: omitted = [], fontWarnings = [] }: Partial<PackageExportReport>): string {
  let notice = `Exported “${name}”`;
  if (omitted.length) {
    notice += ` — ${omitted.length} orvane font(s) left out, as they can’t be passed on (${firstFew(omitted)}). Text in them shows a substitute font where the design is opened, unless that library has the fonts too`;
  }
  if (fontWarnings.length) notice += ` — ${fontWarnings.length} font(s) have unconfirmed redistribution rights`;
  return notice;
}
