import { ChangeDetectionStrategy, Component, computed, inject, signal } from "@angular/core";
import { EditorPrefs } from "../../prefs/editor-prefs";
import { CanvasBridge } from "../../state/canvas-bridge";
import { DesignStore } from "../../state/design-store";
import { FontLibrary } from "../../state/fonts/font-library";
import { FontRegistry } from "../../state/fonts/font-registry";
import { PLATFORM_BRIDGE } from "../../state/platform-bridge";
import { ChipRow } from "../../ui/chip-row";
import { Drawn } from "../../ui/drawn";
import { messageOf } from "../../ui/message-of";
import { FONT_KINDS, type FontKind, type FontPanelRow, fontRows } from "./font-rows";

/** Every font: one press gives it to the selected text, or starts a new one in it. */
@Component({
  selector: "wenu-fonts",
  imports: [ChipRow, Drawn],
  providers: [FontLibrary],
  templateUrl: "./fonts.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Fonts {
  protected readonly platform = inject(PLATFORM_BRIDGE);
  protected readonly prefs = inject(EditorPrefs);
  protected readonly bridge = inject(CanvasBridge);
  private readonly store = inject(DesignStore);
  private readonly registry = inject(FontRegistry);
  private readonly library = inject(FontLibrary);

  protected readonly kinds = FONT_KINDS;
  protected readonly kind = signal<FontKind>("all");
  protected readonly query = signal("");
  protected readonly busy = signal(false);
  protected readonly note = signal("");

  protected readonly forText = computed(() => (this.bridge.selection()?.text ?? null) !== null);
  protected readonly shown = computed(() => {
    this.library.loadedTick();
    return fontRows({
      library: this.library.fonts(),
      available: this.registry.available(),
      design: Object.keys(this.store.document()?.fonts ?? {}),
      kind: this.kind(),
      query: this.query(),
      isFavourite: (family) => this.prefs.isFavourite("font", family),
    });
  });

  constructor() {
    this.library.refresh().catch(() => undefined);
  }

  protected face(family: string): string | null {
    this.library.loadedTick();
    return this.registry.isLoaded(family) ? `${JSON.stringify(family)}, sans-serif` : null;
  }

  /** A font that arrives late is for the text that it was pressed for, or for nobody. */
  protected async use({ family, name }: FontPanelRow): Promise<void> {
    const page = this.store.pageKey();
    const chosen = this.bridge.selection()?.id;
    const forText = this.forText();
    this.note.set("");
    if (!(await this.library.ensure(family))) return this.note.set(`${name} could not be loaded.`);
    if (page !== this.store.pageKey()) return;
    if (!forText) await this.bridge.addText(undefined, family);
    else if (chosen === this.bridge.selection()?.id) this.bridge.setTextStyle("fontFamily", family, true);
  }

  protected star({ family }: FontPanelRow, event: Event): void {
    event.stopPropagation();
    this.prefs.toggleFavourite("font", family);
  }

  protected async upload(): Promise<void> {
    this.busy.set(true);
    this.note.set("");
    try {
      this.note.set((await this.library.add()).note);
    } catch (error) {
      this.note.set(`Could not add fonts: ${messageOf(error)}`);
    } finally {
      this.busy.set(false);
    }
  }
}
