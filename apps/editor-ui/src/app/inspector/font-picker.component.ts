import { ChangeDetectionStrategy, Component, type ElementRef, afterRenderEffect, computed, inject, input, output, signal, viewChild } from "@angular/core";
import { DesignStore } from "../state/design-store";
import { FontRegistry } from "../state/fonts/font-registry";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { closeWhenClickedAway } from "../ui/click-away";
import { Drawn } from "../ui/drawn";
import { FocusHere } from "../ui/focus-here.directive";
import { messageOf } from "../ui/message-of";
import { type FontMenuRow, fontGroups } from "./font-groups";
import { FontLibrary } from "../state/fonts/font-library";

/**
 * The font of the selected text. Pointing at a font asks for a `preview`, and null takes it back;
 * a click takes it back too and then sends the `pick`, so that browsing and choosing is one change.
 */
@Component({
  selector: "wenu-font-picker",
  imports: [Drawn, FocusHere],
  providers: [FontLibrary],
  templateUrl: "./font-picker.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FontPicker {
  readonly value = input.required<string>();
  /** The selected texts differ in their font. */
  readonly mixed = input(false);
  /** What the font is for. One that loads late is not given to something else. */
  readonly owner = input<unknown>();

  readonly preview = output<string | null>();
  readonly pick = output<string>();

  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly registry = inject(FontRegistry);
  private readonly store = inject(DesignStore);
  private readonly library = inject(FontLibrary);
  private readonly menu = viewChild<ElementRef<HTMLElement>>("menu");

  protected readonly canUpload = Boolean(this.platform.addFonts);
  protected readonly open = signal(false);
  protected readonly query = signal("");
  protected readonly uploading = signal(false);
  protected readonly note = signal("");

  protected readonly current = computed(() => {
    this.library.loadedTick();
    return { name: this.registry.label(this.value()), face: this.face(this.value(), this.registry.isLoaded(this.value())) };
  });
  protected readonly groups = computed(() => {
    this.library.loadedTick();
    const design = this.store.document();
    return fontGroups({
      query: this.query(),
      design: Object.keys(design?.fonts ?? {}),
      designUrls: design?.fontUrls ?? {},
      library: this.library.fonts(),
      available: this.registry.available(),
      name: (family) => this.registry.label(family),
      isLoaded: (family) => this.registry.isLoaded(family),
    });
  });
  protected readonly anyMatch = computed(() => this.groups().some((group) => group.rows.length > 0));

  constructor() {
    closeWhenClickedAway(this.open, () => this.close());
    // The menu grows as fonts are listed, and its foot is to stay in sight.
    afterRenderEffect(() => {
      this.groups();
      this.menu()?.nativeElement.scrollIntoView({ block: "nearest" });
    });
  }

  protected toggle(): void {
    if (this.open()) {
      this.close();
      return;
    }
    this.query.set("");
    this.note.set("");
    this.open.set(true);
    // A library that can't be listed leaves the menu with what it has.
    this.library.refresh().catch(() => undefined);
  }

  protected close(): void {
    this.preview.emit(null);
    this.open.set(false);
  }

  protected tryOn(row: FontMenuRow): void {
    if (row.loaded) this.preview.emit(row.family);
  }

  protected async choose(family: string): Promise<void> {
    const owner = this.owner();
    const loaded = await this.library.ensure(family);
    if (owner !== this.owner()) return;
    if (!loaded) {
      this.note.set("That font could not be loaded.");
      return;
    }
    this.preview.emit(null);
    this.pick.emit(family);
  }

  protected async upload(): Promise<void> {
    this.uploading.set(true);
    this.note.set("");
    try {
      const { usable: [font, ...others], refused, note } = await this.library.add();
      if (!font || others.length + refused.length > 0) return this.note.set(note);
      await this.choose(font.family);
      this.close();
    } catch (error) {
      this.note.set(`Could not add fonts: ${messageOf(error)}`);
    } finally {
      this.uploading.set(false);
    }
  }

  protected face(family: string, loaded: boolean): string | null {
    return loaded ? `${JSON.stringify(family)}, sans-serif` : null;
  }
}
