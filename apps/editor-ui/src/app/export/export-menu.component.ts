import { ChangeDetectionStrategy, Component, computed, inject, input, output, signal } from "@angular/core";
import { describePrintThenCut } from "@wenucraft/design-format";
import { DesignStore } from "../state/design-store";
import { closeWhenClickedAway } from "../ui/click-away";
import { Drawn } from "../ui/drawn";
import { FocusHere } from "../ui/focus-here.directive";
import { isOpenList } from "../ui/is-field";
import type { ExportChoice } from "./export-choice";
import { exportOptions } from "./export-options";
import type { ExportSize } from "./export-size";
import { describePixels, describeVideo } from "./raster-size";

const inInches = (side: number): number => Math.round(side * 100) / 100;

/** The Export button and the sheet under it. It exports nothing itself: it hands on what the person has chosen. */
@Component({
  selector: "wenu-export-menu",
  imports: [Drawn, FocusHere],
  templateUrl: "./export-menu.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { "(document:keydown.escape)": "escape($event)" },
})
export class ExportMenu {
  readonly size = input.required<ExportSize>();
  readonly busy = input(false);
  readonly dirty = input(false);
  readonly svgAvailable = input(false);
  readonly cricutAvailable = input(false);
  readonly export = output<ExportChoice>();

  private readonly store = inject(DesignStore);
  protected readonly open = signal(false);
  protected readonly options = exportOptions(this.size, () => this.store.document()?.id, { svg: this.svgAvailable, cricut: this.cricutAvailable });
  protected readonly inches = computed(() => `${inInches(this.options.inches().width)} × ${inInches(this.options.inches().height)} in`);
  protected readonly pixels = computed(() => describePixels(this.options.resolution()));
  protected readonly videoSize = computed(() => describeVideo(this.size()));
  protected readonly printCutNote = computed(() => this.size().inches && describePrintThenCut(this.size().inches!));

  protected readonly bought = computed(() => this.store.document()?.origin === "orvane");
  protected readonly sealedFonts = computed(() => this.store.document()?.fontsNotForSharing.length ?? 0);

  constructor() {
    closeWhenClickedAway(this.open, () => this.open.set(false));
  }

  protected escape({ target }: Event): void {
    if (!isOpenList(target)) this.open.set(false);
  }

  protected go(): void {
    this.open.set(false);
    this.export.emit(this.options.choice());
  }
}
