import { ChangeDetectionStrategy, Component, computed, inject, signal } from "@angular/core";
import { EditorPrefs } from "../prefs/editor-prefs";
import { IS_MAC } from "../shortcuts/key-combo";
import { CanvasBridge } from "../state/canvas-bridge";
import { FontRegistry } from "../state/fonts/font-registry";
import { Icon } from "../ui/icon.component";
import { InspectorSections } from "./inspector-sections";
import { Section } from "./section.component";
import { ArrangeControls } from "./sections/arrange-controls.component";
import { BlendControls } from "./sections/blend-controls.component";
import { ElementControls } from "./sections/element-controls.component";
import { PlaceControls } from "./sections/place-controls.component";
import { SeveralAlign } from "./sections/several-align.component";
import { SeveralStyle } from "./sections/several-style.component";
import { TransformControls } from "./sections/transform-controls.component";
import { type SectionKey, sectionSummaries, severalSummary } from "./summaries";

/** The panel beside the canvas: what is selected, and every way to change it. */
@Component({
  selector: "wenu-inspector",
  imports: [Icon, Section, ElementControls, PlaceControls, TransformControls, BlendControls, ArrangeControls, SeveralStyle, SeveralAlign],
  templateUrl: "./inspector.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Inspector {
  private readonly fonts = inject(FontRegistry);
  private readonly sections = inject(InspectorSections);
  protected readonly bridge = inject(CanvasBridge);
  protected readonly prefs = inject(EditorPrefs);

  protected readonly sel = this.bridge.selection;
  protected readonly dupKeys = IS_MAC ? "⌘D" : "Ctrl+D";
  protected readonly delKey = IS_MAC ? "⌫" : "Delete";

  /** A habit of the person, not of an element: it stays when another is selected. */
  protected readonly keepRatio = signal(true);

  private readonly fontName = (stack: string) => this.fonts.label(stack);
  protected readonly summary = computed(() => {
    const sel = this.sel();
    return sel && sectionSummaries(sel, this.fontName);
  });
  protected readonly several = computed(() => {
    const sel = this.sel();
    return sel ? severalSummary(sel, this.fontName) : "";
  });

  /** A picture has neither words nor a colour. */
  protected readonly hasElement = computed(() => this.sel()?.type !== "image" || this.sel()?.textStyle != null);

  /** The sections that one element has now. */
  protected readonly keys = computed<SectionKey[]>(() => [
    ...(this.hasElement() ? ["element" as const] : []),
    ...(["align", "transform", "blend", "arrange"] as const).filter((key) => this.prefs.visible(key)),
  ]);
  protected readonly allCollapsed = computed(() => this.keys().every((key) => this.sections.isCollapsed(key)));

  protected foldAll(): void {
    this.sections.setAll(this.keys(), !this.allCollapsed());
  }
}
