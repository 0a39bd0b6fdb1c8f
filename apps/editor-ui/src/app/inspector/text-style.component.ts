import { ChangeDetectionStrategy, Component, computed, inject, signal } from "@angular/core";
import { parseFontStack } from "@wenucraft/design-format";
import { EditorPrefs } from "../prefs/editor-prefs";
import { CanvasBridge } from "../state/canvas-bridge";
import { FontRegistry } from "../state/fonts/font-registry";
import { Drawn } from "../ui/drawn";
import { Entry } from "../ui/entry.directive";
import type { IconName } from "../ui/icons";
import { FontPicker } from "./font-picker.component";
import { GlyphsDialog } from "./glyphs/glyphs-dialog.component";

const ALIGNS: { value: string; label: string; icon: IconName; title: string }[] = [
  { value: "left", label: "⇤", icon: "text-left", title: "Align left" },
  { value: "center", label: "↔", icon: "text-centre", title: "Centre" },
  { value: "right", label: "⇥", icon: "text-right", title: "Align right" },
  { value: "justify", label: "☰", icon: "text-justify", title: "Justify" },
];

/** Type for the selected texts: one, or all among several elements. */
@Component({
  selector: "wenu-text-style",
  imports: [Drawn, Entry, FontPicker, GlyphsDialog],
  templateUrl: "./text-style.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TextStylePanel {
  protected readonly bridge = inject(CanvasBridge);
  private readonly fonts = inject(FontRegistry);
  private readonly prefs = inject(EditorPrefs);
  protected readonly aligns = ALIGNS;

  protected readonly sel = this.bridge.selection;
  protected readonly style = computed(() => this.sel()?.textStyle ?? null);
  protected readonly primary = computed(() => parseFontStack(this.style()?.fontFamily)[0] ?? "");
  protected readonly glyphsOpen = signal(false);
  /** Only where the font's file is known, and there is one text to put a character into. */
  protected readonly glyphSource = computed(() => {
    const url = this.sel()?.count === 1 && this.prefs.visible("glyphs") ? this.fonts.urlOf(this.primary()) : null;
    return url ? { url, name: this.fonts.label(this.primary()) } : null;
  });
  protected readonly count = computed(() => this.sel()?.textCount ?? 1);
  protected readonly size = computed(() => this.shared("fontSize", Math.round(this.sel()?.fontSize ?? 0)));
  protected readonly charSpacing = computed(() => this.shared("charSpacing", this.style()?.charSpacing ?? 0));
  protected readonly lineHeight = computed(() => this.shared("lineHeight", Math.round((this.style()?.lineHeight ?? 0) * 100) / 100));
  protected readonly toggles = computed(() => [
    this.toggle("B", "Bold", "bold", () => this.bridge.toggleBold()),
    this.toggle("I", "Italic", "italic", () => this.bridge.toggleItalic()),
    this.toggle("U", "Underline", "underline", () => this.bridge.toggleUnderline()),
  ]);

  protected mixed(key: string): boolean {
    return this.sel()?.mixed.includes(key) ?? false;
  }

  protected setSize(text: string): void {
    withNumber(text, 4, 800, (fontSize) => this.bridge.applyEach({ fontSize }));
  }

  protected setCharSpacing(text: string): void {
    withNumber(text, -Infinity, Infinity, (charSpacing) => this.bridge.setParagraph({ charSpacing }));
  }

  protected setLineHeight(text: string): void {
    withNumber(text, 0.5, 3, (lineHeight) => this.bridge.setParagraph({ lineHeight }));
  }

  /** Nothing is shown for what the texts differ in. */
  private shared(key: string, value: number): number | "" {
    return this.mixed(key) ? "" : value;
  }

  private toggle(letter: string, title: string, key: "bold" | "italic" | "underline", press: () => void) {
    const some = this.mixed(key);
    const on = !some && Boolean(this.style()?.[key]);
    return { letter, key, press, some, on, title: some ? `${title} — some of them` : title, pressed: some ? "mixed" : String(on) };
  }
}

/** An emptied box asks for nothing; a number outside its range is brought into it. */
function withNumber(text: string, least: number, most: number, use: (value: number) => void): void {
  if (text.trim() !== "" && Number.isFinite(Number(text))) use(Math.min(most, Math.max(least, Number(text))));
}
