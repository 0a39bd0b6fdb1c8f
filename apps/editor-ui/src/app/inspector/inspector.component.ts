import { NgComponentOutlet } from "@angular/common";
import { ChangeDetectionStrategy, Component, computed, inject } from "@angular/core";
import { EditorPrefs } from "../prefs/editor-prefs";
import { IS_MAC } from "../shortcuts/key-combo";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { FontRegistry } from "../state/fonts/font-registry";
import { Icon } from "../ui/icon.component";
import { InspectorSections } from "./inspector-sections";
import { PagePanel } from "./page/page-panel.component";
import { Section } from "./section.component";
import { SECTIONS } from "./sections";
import { SeveralAlign } from "./sections/align/several-align.component";
import { SeveralStyle } from "./sections/element/several-style.component";
import { severalSummary } from "./sections/element/summaries";
import { SizeHabit } from "./sections/transform/size-habit";

/** The panel beside the canvas: what is selected, and every way to change it. */
@Component({
  selector: "wenu-inspector",
  imports: [Icon, NgComponentOutlet, PagePanel, Section, SeveralStyle, SeveralAlign],
  providers: [SizeHabit],
  templateUrl: "./inspector.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Inspector {
  private readonly fonts = inject(FontRegistry);
  private readonly folds = inject(InspectorSections);
  private readonly prefs = inject(EditorPrefs);
  private readonly store = inject(DesignStore);
  protected readonly bridge = inject(CanvasBridge);

  protected readonly sel = this.bridge.selection;
  protected readonly dupKeys = IS_MAC ? "⌘D" : "Ctrl+D";
  protected readonly delKey = IS_MAC ? "⌫" : "Delete";

  private readonly fontName = (stack: string) => this.fonts.label(stack);

  /** The sections that the selected element has now. */
  protected readonly shown = computed(() => {
    const sel = this.sel();
    if (!sel) return [];
    return SECTIONS.filter(({ key, shown }) => this.prefs.visible(key) && (shown?.(sel, { isVideo: this.store.isVideo() }) ?? true)).map(
      ({ key, title, summary, component }) => ({
        key,
        component,
        title: typeof title === "string" ? title : title(sel),
        summary: summary?.(sel, this.fontName) ?? "",
        inputs: { sel },
      }),
    );
  });
  protected readonly styleOfSeveral = computed(() => severalSummary(this.sel()!, this.fontName));
  protected readonly allCollapsed = computed(() => this.shown().every(({ key }) => this.folds.isCollapsed(key)));

  protected foldAll(): void {
    this.folds.setAll(this.shown().map(({ key }) => key), !this.allCollapsed());
  }
}
