import { DOCUMENT, Injectable, inject } from "@angular/core";
import { DesignStore } from "../state/design-store";

/** What is left free around a page that is fitted into the board. */
const MARGIN = 64;
/** Where the board isn't in the page yet: the panels beside it, and the header and page bar. */
const AROUND = { width: 480, height: 92 };

/** How large the page shows. */
@Injectable({ providedIn: "root" })
export class BoardZoom {
  private readonly page = inject(DOCUMENT);
  private readonly store = inject(DesignStore);

  in(): void {
    this.store.setZoom(this.store.zoom() * 1.25);
  }

  out(): void {
    this.store.setZoom(this.store.zoom() / 1.25);
  }

  actual(): void {
    this.store.setZoom(1);
  }

  /** The whole page, never larger than life: a print design is several screens wide. */
  fit(): void {
    const design = this.store.document();
    if (!design) return;
    const board = this.page.querySelector(".editor wenu-canvas");
    const room = board?.clientWidth && board.clientHeight
      ? { width: board.clientWidth, height: board.clientHeight }
      : { width: window.innerWidth - AROUND.width, height: window.innerHeight - AROUND.height };
    const fit = Math.min((room.width - MARGIN) / design.width, (room.height - MARGIN) / design.height, 1);
    this.store.setZoom(fit > 0 ? fit : 1);
  }
}
