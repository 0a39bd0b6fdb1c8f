import { ChangeDetectionStrategy, Component, effect, inject, output, signal } from "@angular/core";
import type { RecoveryListRow } from "@wenucraft/bridge";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { ChipRow } from "../ui/chip-row";
import { Icon } from "../ui/icon.component";
import { DesignActions } from "./design-actions";
import { DesignCard } from "./design-card.component";
import { DesignListing } from "./design-listing";
import { ImportDrop } from "./import-drop.directive";
import { ImportReport } from "./import-report.component";
import { LibraryImport } from "./library-import";
import { Welcome } from "./welcome.component";

/** The designs kept in the library: found, opened and looked after. */
@Component({
  selector: "wenu-library",
  imports: [ChipRow, DesignCard, Icon, ImportReport, Welcome],
  providers: [DesignListing, DesignActions, LibraryImport],
  hostDirectives: [ImportDrop],
  templateUrl: "./library.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Library {
  readonly open = output<string>();
  readonly newDesign = output();

  private readonly platform = inject(PLATFORM_BRIDGE);
  protected readonly listing = inject(DesignListing);
  protected readonly imports = inject(LibraryImport);
  protected readonly dropping = inject(ImportDrop).dropping;
  protected readonly canCreate = Boolean(this.platform.createDesign);
  protected readonly recovered = signal<RecoveryListRow[]>([]);

  constructor() {
    void this.listing.refresh();
    effect(() => {
      // An import may give a design's kept changes to another one.
      this.listing.designs();
      // Without this list nothing is lost: opening a design offers its kept changes too.
      this.platform.listRecovery?.().then((rows) => this.recovered.set(rows), () => undefined);
    });
  }
}
