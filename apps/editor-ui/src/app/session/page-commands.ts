import { Injectable, inject } from "@angular/core";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { DesignSaver } from "./design-saver";
import { StatusLine } from "./status-line";

/** Adds, copies, removes, moves and turns pages. The page on the canvas is folded into the document before each. */
@Injectable({ providedIn: "root" })
export class PageCommands {
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly saver = inject(DesignSaver);
  private readonly status = inject(StatusLine);

  goToPage(index: number): void {
    this.saver.capture();
    this.store.goToPage(index);
  }

  addPage(): void {
    if (!this.store.document()) return;
    this.saver.capture();
    this.store.addPage();
    this.changed(`Page ${this.store.pageIndex() + 1} added`);
  }

  duplicatePage(): void {
    if (!this.store.document()) return;
    this.saver.capture();
    this.store.duplicatePage();
    this.changed("Page duplicated");
  }

  deletePage(): void {
    const number = this.store.pageIndex() + 1;
    this.saver.capture();
    if (this.store.deletePage()) this.changed(`Page ${number} deleted`);
  }

  movePage(by: number): void {
    const from = this.store.pageIndex();
    this.saver.capture();
    if (this.store.movePage(from, from + by)) this.changed(`Moved to position ${this.store.pageIndex() + 1}`);
  }

  private changed(what: string): void {
    this.bridge.markDirty();
    this.status.tell(what);
  }
}
