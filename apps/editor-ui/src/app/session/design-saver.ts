import { Injectable, computed, inject, signal } from "@angular/core";
import type { PageDesign } from "@wenucraft/bridge";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { StatusLine } from "./status-line";

/** Stores the open design, and keeps a copy of unsaved work for the day the app ends without asking. */
@Injectable({ providedIn: "root" })
export class DesignSaver {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly status = inject(StatusLine);

  private readonly running = signal<Promise<boolean> | null>(null);
  /** The change count of the last copy; a copy is written only for changes since. */
  private copied: number | null = null;
  private copying: Promise<unknown> = Promise.resolve();
  /** The design whose last save failed. */
  private failed: string | null = null;

  readonly saving = computed(() => this.running() !== null);
  readonly canSave = computed(() => Boolean(this.platform.saveDesign && this.store.document()));

  readonly hasFailed = (): boolean => this.failed === this.store.document()?.id;

  /** No save is under way any more. */
  async idle(): Promise<void> {
    while (this.running()) await this.running();
  }

  /** True when the design is stored as it stood. A save that is under way ends first. */
  async save(): Promise<boolean> {
    const id = this.store.document()?.id;
    if (this.running()) await this.idle();
    const { saveDesign } = this.platform;
    const open = this.store.document();
    if (!open || !saveDesign || open.id !== id) return false;
    if (!this.bridge.dirty()) return true;

    const run = this.storeDesign(open.id, saveDesign);
    this.running.set(run);
    try {
      return await run;
    } finally {
      this.running.set(null);
    }
  }

  /** Gives a stored design another name. If it is open, nothing that knows the old one brings that back: no save under way, no copy. */
  async rename(id: string, name: string): Promise<boolean> {
    const { name: old, id: open } = this.store.document() ?? {};
    const show = (shown: string) => {
      if (open === id && this.store.document()?.id === id) this.store.rename(shown);
    };
    show(name);
    this.copied = null;
    if (this.running()) await this.idle();
    let renamed = false;
    try {
      renamed = Boolean(await this.platform.renameDesign?.(id, name));
    } finally {
      if (!renamed) show(old ?? "");
    }
    return renamed;
  }

  /** Folds the page on the canvas into the document. */
  capture(): void {
    const page = this.bridge.serialisePage();
    if (page) this.store.replaceCurrentPage(page);
  }

  async writeRecovery(): Promise<void> {
    const { writeRecovery } = this.platform;
    const document = this.store.document();
    const changes = this.bridge.changeCount();
    if (!document || !writeRecovery || !this.bridge.dirty() || this.saving() || changes === this.copied) return;
    this.copied = changes;
    this.copying = writeRecovery(document.id, this.snapshot(document)).catch(() => {
      this.copied = null;
    });
    await this.copying;
  }

  /** Takes the copy away once nothing in it is wanted; a copy still being written would come back. */
  async clearRecovery(id: string): Promise<void> {
    this.failed = null;
    this.copied = null;
    await this.copying;
    await this.platform.clearRecovery?.(id);
  }

  private async storeDesign(id: string, saveDesign: NonNullable<typeof this.platform.saveDesign>): Promise<boolean> {
    this.status.tell("Saving…");
    this.failed = null;
    try {
      this.capture();
      const changes = this.bridge.changeCount();
      const report = await saveDesign(id, this.store.document()!);
      if (!report.saved) throw new Error("the design is no longer in the library");
      this.bridge.markClean(changes);
      if (!this.bridge.dirty()) void this.clearRecovery(id).catch(() => undefined);
      this.status.tell(`Saved — ${Math.round(report.bytes / 1024)}KB`);
      return true;
    } catch (error) {
      this.failed = id;
      this.status.failed("Save failed", error);
      return false;
    }
  }

  private snapshot(document: PageDesign): PageDesign {
    const index = this.store.pageIndex();
    const shown = this.bridge.serialisePage();
    return { ...document, pages: document.pages.map((page, at) => (at === index && shown ? { ...page, ...shown } : page)) };
  }
}
