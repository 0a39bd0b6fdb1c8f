import { Injectable, inject, signal } from "@angular/core";
import type { DesignListRow, PackageExportReport } from "@wenucraft/bridge";
import { StatusLine } from "../session/status-line";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { DesignListing } from "./design-listing";
import { firstFew } from "./first-few";

/** What can be done with a design without opening it. */
@Injectable()
export class DesignActions {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly listing = inject(DesignListing);
  private readonly status = inject(StatusLine);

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
      if (!(await this.platform.renameDesign?.(id, renamed))) throw new Error(`“${name}” is no longer in the library`);
      this.status.tell(`Renamed to “${renamed}”`);
      await this.listing.refresh();
    });
  }

  async duplicate({ id, name }: DesignListRow): Promise<void> {
    const { duplicateDesign } = this.platform;
    if (!duplicateDesign) return;
    await this.status.attempt("Duplicate failed", async () => {
      await duplicateDesign(id);
      this.status.tell(`Duplicated “${name}” — images and fonts are shared, not copied`);
      await this.listing.refresh();
    });
  }

  /** The main process asks before it deletes. */
  async remove({ id, name }: DesignListRow): Promise<void> {
    await this.status.attempt("Delete failed", async () => {
      if (!(await this.platform.deleteDesign?.(id))?.removed) return;
      this.status.tell(`Deleted “${name}”`);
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
