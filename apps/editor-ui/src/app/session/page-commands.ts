import { Injectable, inject } from "@angular/core";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { DesignSaver } from "./design-saver";
import { StatusLine } from "./status-line";

/** A large drawing takes half a second to change a colour, on a slow computer more. Thirty photos take longer: nobody waits for them. */
const PATIENCE_MS = 2000;

/** Adds, copies, removes, moves and turns pages. The page on the canvas is folded into the document before each. */
@Injectable({ providedIn: "root" })
export class PageCommands {
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly saver = inject(DesignSaver);
  private readonly status = inject(StatusLine);
  private readonly platform = inject(PLATFORM_BRIDGE);
  /** Whoever sees nothing happen presses again, which would add a second page, or delete the one that is still to be left. */
  private busy = false;

  turnPage(by: number): Promise<void> {
    return this.leavePage(() => this.store.goToPage(this.store.pageIndex() + by));
  }

  addPage(): Promise<void> {
    return this.leavePage(() => {
      this.store.addPage();
      this.status.tell(`Page ${this.store.pageIndex() + 1} added`);
    });
  }

  duplicatePage(): Promise<void> {
    return this.leavePage(() => {
      this.store.duplicatePage();
      this.status.tell("Page duplicated");
    });
  }

  /** What was just begun on the page lands there first. */
  private async leavePage(go: () => void): Promise<void> {
    if (this.busy) return;
    const id = this.store.document()?.id;
    if (this.bridge.isUnderWay()) {
      // The next keys are for the page that comes.
      this.bridge.clearSelection();
      this.busy = true;
      await Promise.race([this.bridge.comesToRest(), new Promise((late) => setTimeout(late, PATIENCE_MS))]);
      this.busy = false;
    }
    if (!id || this.store.document()?.id !== id) return;
    this.saver.capture();
    go();
  }

  /** There is no way back, so a page with something on it asks first. */
  async deletePage(): Promise<void> {
    if (this.busy) return;
    this.saver.capture();
    const [page, key, number] = [this.store.page(), this.store.pageKey(), this.store.pageIndex() + 1];
    const holdsSomething = Boolean(page && (page.elements.length > 0 || page.backgroundImage));
    if (holdsSomething && this.platform.askDeletePage) {
      this.busy = true;
      if (!(await this.platform.askDeletePage(number).finally(() => (this.busy = false)))) return;
    }
    // Another page may have been opened meanwhile.
    if (this.store.pageKey() === key && this.store.deletePage()) this.status.tell(`Page ${number} deleted`);
  }

  movePage(by: number): void {
    if (this.busy) return;
    const from = this.store.pageIndex();
    this.saver.capture();
    if (this.store.movePage(from, from + by)) this.status.tell(`Moved to position ${this.store.pageIndex() + 1}`);
  }
}
