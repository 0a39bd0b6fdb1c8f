import { ChangeDetectionStrategy, Component, inject, signal } from "@angular/core";
import type { DesignListRow } from "@wenucraft/bridge";
import { DESIGN_WORDS, DesignActions, type DesignWords } from "../../library/design-actions";
import { DesignListing, LISTING_PACE } from "../../library/design-listing";
import { DesignSession } from "../../session/design-session";
import { StatusLine } from "../../session/status-line";
import { DesignStore } from "../../state/design-store";
import { Drawn } from "../../ui/drawn";
import { FocusHere } from "../../ui/focus-here.directive";
import { PopupMenu } from "../../ui/popup-menu.component";

const words: DesignWords = {
  renamed: () => "",
  duplicated: (name) => `Copied “${name}”.`,
  deleted: (name) => `Deleted “${name}”.`,
};

/** The library's designs beside the one that is open, with messages of their own. */
@Component({
  selector: "wenu-designs",
  imports: [Drawn, FocusHere, PopupMenu],
  providers: [
    StatusLine, DesignListing, DesignActions,
    { provide: LISTING_PACE, useValue: { page: 20, typingMs: 200 } },
    { provide: DESIGN_WORDS, useValue: words },
  ],
  templateUrl: "./designs.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Designs {
  protected readonly listing = inject(DesignListing);
  protected readonly actions = inject(DesignActions);
  protected readonly status = inject(StatusLine);
  protected readonly session = inject(DesignSession);
  protected readonly store = inject(DesignStore);
  protected readonly menu = signal<{ row: DesignListRow; at: DOMRect } | null>(null);

  constructor() {
    void this.listing.refresh();
  }

  protected openMenu(row: DesignListRow, event: Event): void {
    event.stopPropagation();
    this.menu.set({ row, at: (event.currentTarget as Element).getBoundingClientRect() });
  }
}
