import { ChangeDetectionStrategy, Component, computed, inject, input } from "@angular/core";
import { Drawn } from "../ui/drawn";
import { InspectorSections } from "./inspector-sections";

/** A group of controls that folds away. Its content stays in the page, so that it goes on following the selection. */
@Component({
  selector: "wenu-section",
  imports: [Drawn],
  template: `
    <button type="button" class="header" [attr.aria-expanded]="!collapsed()" [attr.data-section]="key()" (click)="sections.toggle(key())">
      <span class="chevron" [class.closed]="collapsed()" wenuDrawn="chevron-down" aria-hidden="true">▾</span>
      <h3>{{ title() }}</h3>
      @if (collapsed() && summary()) { <span class="summary" [title]="summary()">{{ summary() }}</span> }
    </button>
    <div class="body" [hidden]="collapsed()"><ng-content /></div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  // Written as an attribute, the title would also be a tooltip over the whole group.
  host: { "[attr.title]": "null" },
})
export class Section {
  readonly key = input.required<string>();
  readonly title = input.required<string>();
  /** What is switched on inside, told while the group is folded. */
  readonly summary = input("");

  protected readonly sections = inject(InspectorSections);
  protected readonly collapsed = computed(() => this.sections.isCollapsed(this.key()));
}
