import { ChangeDetectionStrategy, Component, type ElementRef, afterRenderEffect, booleanAttribute, computed, input, output, signal, viewChild } from "@angular/core";
import { Entry } from "./entry.directive";
import { shownValue, typedValue } from "./slider-text";

/**
 * A number with a name, a box to type it in and a track to drag it on.
 * `live` asks for a look while the hand moves; `commit` is one finished change.
 */
@Component({
  selector: "wenu-slider",
  imports: [Entry],
  templateUrl: "./slider.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { "[class.off]": "disabled()" },
})
export class Slider {
  readonly label = input("");
  /** In the units of the model, as `min`, `max` and `step` are. */
  readonly value = input.required<number>();
  readonly min = input(0);
  readonly max = input(100);
  readonly step = input(1);
  /** From model units to those shown: 100 turns a fraction into a percentage. */
  readonly scale = input(1);
  readonly unit = input("");
  readonly decimals = input(0);
  readonly cls = input("");
  readonly disabled = input(false, { transform: booleanAttribute });

  readonly live = output<number>();
  readonly commit = output<number>();

  private readonly range = viewChild.required<ElementRef<HTMLInputElement>>("range");
  private readonly released = signal(0);

  protected readonly shown = computed(() => shownValue(this.value(), this.scale(), this.decimals()));
  protected readonly filled = computed(() => {
    const length = this.max() - this.min();
    return length > 0 ? Math.min(100, Math.max(0, ((this.value() - this.min()) / length) * 100)) : 0;
  });

  constructor() {
    // The value goes in after the bounds, which would cut it, and again after each drag, which the host may have refused.
    afterRenderEffect(() => {
      this.released();
      const range = this.range().nativeElement;
      range.min = String(this.min());
      range.max = String(this.max());
      range.step = String(this.step());
      range.value = String(this.value());
    });
  }

  protected typed(text: string): void {
    this.commit.emit(typedValue(text, this.scale(), this.min(), this.max(), this.unit()) ?? this.value());
  }

  protected moved(): void {
    this.live.emit(this.range().nativeElement.valueAsNumber);
  }

  protected settled(): void {
    this.commit.emit(this.range().nativeElement.valueAsNumber);
    this.released.update((count) => count + 1);
  }
}
