/*
 * Holds the form for a new design and sends it to the platform. The size object keeps the
 * measures, while the search text and the chosen preset together decide which presets are listed.
 * Creating reads the name and size at that moment, then emits the new id or shows the error.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, output, signal } from "@angular/core";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { messageOf } from "../ui/message-of";
import { NumberBox } from "../ui/number-box.directive";
import { Sheet } from "../ui/sheet.component";
import { CUSTOM, designSize } from "./design-size";
import { matchCount, presetGroups } from "./preset-filter";
import { PRESETS } from "./size-presets";

/** Asks for the name and the size of an empty design, and makes it. */
@Component({
  selector: "wenu-new-design",
  imports: [NumberBox, Sheet],
  templateUrl: "./new-design.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NewDesign {
  /** The new design's id. */
  readonly created = output<string>();
  readonly cancel = output();

  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly life = inject(DestroyRef);

  protected readonly size = designSize();
  protected readonly custom = CUSTOM;
  protected readonly total = PRESETS.length;
  protected readonly name = signal("");
  protected readonly sizeQuery = signal("");
  protected readonly groups = computed(() => presetGroups(this.sizeQuery(), this.size.presetIndex()));
  protected readonly matchCount = computed(() => matchCount(this.sizeQuery()));
  protected readonly busy = signal(false);
  protected readonly error = signal<string | null>(null);

  /**
   * A held Enter key repeats, and Enter can also just confirm a word in an input method; neither
   * should create a design.
   */
  protected enter(event: Event): void {
    const { repeat, isComposing } = event as KeyboardEvent;
    if (!repeat && !isComposing) void this.create();
  }

  protected async create(): Promise<void> {
    const { createDesign } = this.platform;
    // The platform may not offer createDesign. The busy check keeps a second click from making a
    // second design.
    if (!createDesign || this.busy() || !this.size.valid()) return;
    this.busy.set(true);
    this.error.set(null);
    try {
      const { id } = await createDesign(this.size.request(this.name()));
      // Who cancelled meanwhile finds the design in the library.
      if (!this.life.destroyed) this.created.emit(id);
    } catch (error) {
      this.error.set(messageOf(error));
      // Only a failure unlocks the form for another try; after a success it stays busy.
      this.busy.set(false);
    }
  }
}
