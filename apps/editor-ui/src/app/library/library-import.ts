import { DestroyRef, Injectable, computed, inject, signal } from "@angular/core";
import type { ImportOptions, ImportProgress, ImportResult } from "@wenucraft/bridge";
import { DesignSession } from "../session/design-session";
import { StatusLine } from "../session/status-line";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { DesignListing } from "./design-listing";
import { importNotice, isComplete } from "./import-notice";

/** Brings designs into the library, and keeps the files that failed or came in incomplete until they are dealt with. */
@Injectable()
export class LibraryImport {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly listing = inject(DesignListing);
  private readonly status = inject(StatusLine);
  private readonly session = inject(DesignSession);
  private readonly life = inject(DestroyRef);
  private readonly running = signal(0);
  private readonly kept = signal<ImportResult[]>([]);

  readonly canImport = Boolean(this.platform.importDesigns);
  readonly importing = computed(() => this.running() > 0);
  readonly issues = this.kept.asReadonly();
  readonly progress = signal<ImportProgress | null>(null);

  constructor() {
    const detach = this.platform.onImportProgress?.((progress) => {
      this.progress.set(progress);
      // It began before the library was left and opened again.
      if (!progress && !this.importing()) void this.listing.refresh();
    });
    this.life.onDestroy(() => detach?.());
  }

  /** Without paths the main process asks for the files. */
  async importDesigns(paths?: string[], options?: ImportOptions): Promise<void> {
    const { importDesigns } = this.platform;
    if (!importDesigns) return;
    this.running.update((count) => count + 1);
    await this.status.attempt("Import failed", async () => {
      const results = await importDesigns(paths, options);
      if (!results) return;
      // A note that came now would go with the library in a moment, unread.
      await this.session.opened;
      const isLeft = this.life.destroyed;
      this.status.tell(importNotice(results, isLeft), isLeft && !results.every(isComplete));
      this.keep(results);
      await this.listing.refresh();
    });
    this.running.update((count) => count - 1);
    if (!this.importing()) this.progress.set(null);
  }

  /** An incomplete design is imported again in its own place, not beside it. */
  async retry(issue: ImportResult): Promise<void> {
    await this.importDesigns([issue.path], issue.ok ? { replaceId: issue.id } : undefined);
  }

  dismiss(issue: ImportResult): void {
    this.kept.update((issues) => issues.filter((other) => other !== issue));
  }

  /** What became of a file replaces what was said of it before. */
  private keep(results: ImportResult[]): void {
    const imported = new Set(results.map(({ path }) => path));
    const open = results.filter((result) => !isComplete(result)).sort((a, b) => Number(a.ok) - Number(b.ok));
    this.kept.update((issues) => [...issues.filter(({ path }) => !imported.has(path)), ...open]);
  }
}
