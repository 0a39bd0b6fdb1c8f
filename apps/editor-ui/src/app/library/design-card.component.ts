import { ChangeDetectionStrategy, Component, computed, inject, input, output, signal } from "@angular/core";
import type { DesignListRow } from "@wenucraft/bridge";
import { FocusHere } from "../ui/focus-here.directive";
import { Icon } from "../ui/icon.component";
import { DesignActions } from "./design-actions";

/** One design of the library: its cover and name open it, its buttons look after it. */
@Component({
  selector: "li[wenuDesignCard]",
  imports: [FocusHere, Icon],
  templateUrl: "./design-card.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { "(pointerenter)": "near.set(true)", "(focusin)": "near.set(true)" },
})
export class DesignCard {
  readonly design = input.required<DesignListRow>({ alias: "wenuDesignCard" });
  readonly open = output<string>();

  protected readonly actions = inject(DesignActions);
  protected readonly renaming = computed(() => this.actions.renaming() === this.design().id);

  /** The buttons' drawings wait for the pointer or the keyboard: a search replaces sixty cards at once. */
  protected readonly near = signal(false);

  /** The browser presses the card when a space is typed into the field on it. */
  protected pressed(): void {
    if (!this.renaming()) this.open.emit(this.design().id);
  }
}
