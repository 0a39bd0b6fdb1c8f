import { ChangeDetectionStrategy, Component, computed, inject, input } from "@angular/core";
import { pageSeconds } from "@wenucraft/design-format";
import { EASINGS, ELEMENT_ANIMATIONS, TEXT_ANIMATIONS } from "../../../motion/animations";
import { CanvasBridge, type SelectionSummary, type TimingSummary } from "../../../state/canvas-bridge";
import { DesignStore } from "../../../state/design-store";
import { Slider } from "../../../ui/slider.component";

const AT_ONCE: TimingSummary = { startTime: 0, duration: 0.5, easing: "power1.out", splitText: false };

/** How an element of a video moves when its page plays, and when. */
@Component({
  selector: "wenu-motion",
  imports: [Slider],
  templateUrl: "./motion.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MotionPanel {
  readonly sel = input.required<SelectionSummary>();

  private readonly store = inject(DesignStore);
  protected readonly bridge = inject(CanvasBridge);

  protected readonly effect = computed(() => this.store.page()?.effect || null);
  protected readonly seconds = computed(() => pageSeconds(this.store.page()));
  /** When the page's effect lets the element enter. */
  protected readonly automatic = computed(() => {
    this.sel();
    return this.bridge.automaticTiming(this.effect(), this.seconds());
  });

  protected readonly groups = computed(() => [
    ...(this.sel().motion.textAnimations ? [{ label: "Text", animations: TEXT_ANIMATIONS }] : []),
    { label: "Any element", animations: ELEMENT_ANIMATIONS },
  ]);
  /** An animation that isn't offered for this element, and which it keeps. */
  protected readonly unlisted = computed(() => {
    const { type } = this.sel().motion;
    const isListed = type === "none" || this.groups().some(({ animations }) => animations.some(({ id }) => id === type));
    return isListed ? null : type;
  });
  protected readonly easings = computed(() => {
    const easing = this.sel().motion.timing?.easing;
    return !easing || EASINGS.some(({ id }) => id === easing) ? EASINGS : [...EASINGS, { id: easing, name: easing }];
  });
  protected readonly endsLate = computed(() => {
    const { type, timing } = this.sel().motion;
    if (!timing) return false;
    // Of a text that comes by its letters, the last one begins when the first one has come.
    const turns = TEXT_ANIMATIONS.some(({ id }) => id === type) ? 2 : 1;
    // Sums of tenths leave a long tail of digits.
    return timing.startTime + turns * timing.duration > this.seconds() + 1e-6;
  });

  /** Begins with the timing that the person sees already. */
  protected toggleCustom(on: boolean): void {
    this.bridge.setTiming(on ? (this.automatic() ?? AT_ONCE) : null);
  }

  protected patch(change: Partial<TimingSummary>, commit = true): void {
    const { timing } = this.sel().motion;
    if (timing) this.bridge.setTiming({ ...timing, ...change }, commit);
  }
}
