import { ChangeDetectionStrategy, Component, computed, effect, inject, input, linkedSignal, signal, untracked } from "@angular/core";
import { MoreInSight } from "../../../media/more-in-sight.component";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { messageOf } from "../../../ui/message-of";
import { Swatch } from "../../swatch.directive";

/** Inputs drawn at once: a traced drawing has thousands of colours. */
const AT_ONCE = 70;

/** The colours of a shape or of an SVG picture; each changes wherever it is used. */
@Component({
  selector: "wenu-svg",
  imports: [MoreInSight, Swatch],
  template: `
    @if (colours().length) {
      <div class="svg-colours">
        @for (colour of inSight(); track $index) {
          <input type="color" wenuSwatch class="svg-colour" [value]="colour" [title]="colour" [attr.aria-label]="colour"
            (tried)="tryOn(colour, $event)" (givenUp)="trying.set(null)" (chosen)="recolour(colour, $event)">
        }
        @if (inSight().length < colours().length) { <wenu-more-in-sight (more)="showMore()" /> }
      </div>
      <p class="hint">Each colour changes everywhere it is used in the {{ isShape() ? "shape" : "image" }}.</p>
    } @else {
      <p class="hint">{{ isShape() ? "This shape has no colours of its own." : readFor() === id() ? "This image has no colours to change." : "Reading the image's colours…" }}</p>
    }
    @if (error(); as message) { <p class="note" role="alert">{{ message }}</p> }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Svg {
  readonly sel = input.required<SelectionSummary>();
  private readonly bridge = inject(CanvasBridge);

  protected readonly error = signal<string | null>(null);
  protected readonly isShape = computed(() => this.sel().svg?.kind === "group");
  protected readonly id = computed(() => this.sel().id);
  /** The picture whose file was read last, whatever was in it. */
  protected readonly readFor = signal<unknown>(null);
  /** The colours as they were when the person began to try others: the open colour chooser belongs to one of them. */
  protected readonly trying = linkedSignal<string, readonly string[] | null>({ source: this.id, computation: () => null });
  protected readonly colours = computed(() => this.trying() ?? this.sel().svg?.colors ?? []);
  private readonly limit = linkedSignal({ source: this.id, computation: () => AT_ONCE });
  protected readonly inSight = computed(() => this.colours().slice(0, this.limit()));

  constructor() {
    effect(() => {
      // Read again whenever the picture has another file.
      const { id } = this.sel();
      untracked(() => void this.bridge.loadSvgImage().finally(() => this.readFor.set(id)));
    });
  }

  protected showMore(): void {
    this.limit.update((limit) => limit + AT_ONCE);
  }

  protected tryOn(from: string, to: string): void {
    if (!this.isShape()) return;
    this.trying.set(this.colours());
    this.bridge.setShapeColor(from, to, false);
  }

  protected async recolour(from: string, to: string): Promise<void> {
    this.error.set(null);
    this.trying.set(null);
    if (this.isShape()) return this.bridge.setShapeColor(from, to);
    try {
      if (!(await this.bridge.recolourSvg(from, to))) this.error.set("This image could not be recoloured.");
    } catch (error) {
      this.error.set(`Could not recolour: ${messageOf(error)}`);
    }
  }
}
