import { Injectable, inject, signal } from "@angular/core";
import type { AddedFont, FontListRow } from "@wenucraft/bridge";
import { FontRegistry } from "./font-registry";
import { hashIn, PLATFORM_BRIDGE } from "../platform-bridge";

const AT_ONCE = 6;

/** The library's fonts and their faces, for whatever lists them. */
@Injectable()
export class FontLibrary {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly registry = inject(FontRegistry);

  readonly fonts = signal<readonly FontListRow[]>([]);
  /** Rises with each face that arrives: the registry itself tells nobody. */
  readonly loadedTick = signal(0);

  /** Lists the library anew, then loads the faces that are missing; one that fails is passed over. */
  async refresh(): Promise<void> {
    const fonts = (await this.platform.listFonts?.()) ?? [];
    this.registry.setLibrary(fonts);
    this.fonts.set(fonts);
    const queue = fonts.map((font) => font.family).filter((family) => !this.registry.isLoaded(family));
    await Promise.all(Array.from({ length: AT_ONCE }, async () => {
      for (let family = queue.shift(); family !== undefined; family = queue.shift()) await this.ensure(family);
    }));
  }

  /** Asks for font files. Some are fonts, and the browser refuses them all the same: they don't stay. */
  async add(): Promise<{ usable: AddedFont[]; refused: AddedFont[]; note: string }> {
    const added = (await this.platform.addFonts?.().finally(() => this.refresh())) ?? [];
    const usable = added.filter(({ family }) => this.registry.isLoaded(family));
    const refused = added.filter((font) => !usable.includes(font));
    // What lay in the library before stays there.
    const removals = refused.filter(({ shared }) => !shared).map(({ url }) => this.platform.removePicture?.(hashIn(url) ?? ""));
    if (removals.length > 0) await Promise.allSettled(removals).then(() => this.refresh());
    const notes = [
      usable.length > 0 && `Added ${usable.length} font${usable.length === 1 ? "" : "s"}.`,
      refused.length > 0 && `${refused.map(({ name }) => name).join(", ")} could not be loaded.`,
    ];
    return { usable, refused, note: notes.filter(Boolean).join(" ") };
  }

  async ensure(family: string): Promise<boolean> {
    const loaded = (await this.registry.ensure(family)) || this.registry.isLoaded(family);
    if (loaded) this.loadedTick.update((count) => count + 1);
    return loaded;
  }
}
