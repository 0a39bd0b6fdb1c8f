import { ChangeDetectionStrategy, Component, computed, input, output } from "@angular/core";

const TITLES = {
  stroke: { down: "Move under the one below", up: "Move over the one above" },
  shadow: { down: "Draw this one further back", up: "Draw this one further forward" },
};

/** A stroke or a shadow behind the element's own. */
@Component({
  selector: "wenu-effect-layer",
  template: `
    <div class="layer-head" data-once>
      <label class="on" [title]="'Switch this ' + kind() + (enabled() ? ' off' : ' on')"><input #box type="checkbox" [class]="kind() + '-enabled'" [checked]="enabled()" (change)="switched.emit(box.checked)"></label>
      <h3 class="sub">{{ name() }} {{ number() }}</h3>
      <button type="button" class="icon up" [title]="titles().down" (click)="moved.emit(-1)">↓</button>
      <button type="button" class="icon down" [title]="titles().up" (click)="moved.emit(1)">↑</button>
      <button type="button" [class]="'icon remove ' + kind() + '-remove'" [title]="'Remove this ' + kind()" (click)="removed.emit()">✕</button>
    </div>
    <ng-content />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { class: "layer", "[class.off]": "!enabled()" },
})
export class EffectLayer {
  readonly kind = input.required<"stroke" | "shadow">();
  /** Its place in the list, in which the element's own is 1. */
  readonly number = input.required<number>();
  readonly enabled = input.required<boolean>();

  readonly switched = output<boolean>();
  readonly moved = output<number>();
  readonly removed = output();

  protected readonly titles = computed(() => TITLES[this.kind()]);
  protected readonly name = computed(() => (this.kind() === "stroke" ? "Stroke" : "Shadow"));
}
