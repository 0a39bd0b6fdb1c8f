/*
 * Keeps the editor's preferences in one signal, read from local storage at the start. The public
 * values are computed from it, with defaults for what was not set. Setters go through change(),
 * which replaces the signal's value and then stores the whole of it. The theme is also written to
 * the document's root element, where styles can pick it up.
 */
import { DOCUMENT, Injectable, computed, inject, signal } from "@angular/core";
import type { FeatureKey } from "./editor-features";
import { type Prefs, SIDEBAR_DEFAULT, type SidebarTab, type Theme, clampWidth, readPrefs } from "./stored-prefs";

const KEY = "wenu.prefs";

/** A person's own choices for the editor on this computer. Nothing of them enters a design. */
@Injectable({ providedIn: "root" })
export class EditorPrefs {
  private readonly root = inject(DOCUMENT).documentElement;
  /**
   * Where matchMedia is missing this is undefined, and the system theme then resolves to dark.
   */
  private readonly lightSystem = window.matchMedia?.("(prefers-color-scheme: light)");
  private readonly current = signal<Prefs>(load());

  readonly state = this.current.asReadonly();
  readonly hidden = computed(() => new Set(this.current().hidden));
  readonly shortcuts = computed(() => this.current().shortcuts ?? {});
  readonly theme = computed<Theme>(() => this.current().theme ?? "system");
  /** Null is a choice too: the person closed the panel. */
  readonly sidebarTab = computed<SidebarTab>(() => {
    // Undefined means that no choice was made yet, so a plain ?? would wrongly reopen the layers
    // for a stored null.
    const tab = this.current().sidebarTab;
    return tab === undefined ? "layers" : tab;
  });
  readonly sidebarWidth = computed(() => this.current().sidebarWidth ?? SIDEBAR_DEFAULT);

  constructor() {
    this.applyTheme();
    // With a fixed theme this writes the same value again; only "system" follows the change.
    this.lightSystem?.addEventListener("change", () => this.applyTheme());
  }

  /** What isn't a feature can't be hidden. */
  visible(feature: string): boolean {
    return !this.hidden().has(feature as FeatureKey);
  }

  setVisible(feature: FeatureKey, on: boolean): void {
    // Taking the feature out first means that showing it works whether or not it was hidden.
    // Hiding a feature that is already hidden changes and stores nothing.
    const others = [...this.hidden()].filter((key) => key !== feature);
    if (on) this.change({ hidden: others });
    else if (this.visible(feature)) this.change({ hidden: [...others, feature] });
  }

  showEverything(): void {
    this.change({ hidden: [] });
  }

  shortcutFor(command: string): string | null {
    return this.shortcuts()[command] ?? null;
  }

  setShortcut(command: string, combo: string): void {
    this.change({ shortcuts: { ...this.shortcuts(), [command]: combo } });
  }

  resetShortcut(command: string): void {
    // Removes the entry itself, so shortcutFor returns null again.
    const { [command]: _reset, ...others } = this.shortcuts();
    this.change({ shortcuts: others });
  }

  resetShortcuts(): void {
    this.change({ shortcuts: {} });
  }

  setTheme(theme: Theme): void {
    this.change({ theme });
    this.applyTheme();
  }

  resolvedTheme(): "light" | "dark" {
    const theme = this.theme();
    if (theme !== "system") return theme;
    return this.lightSystem?.matches ? "light" : "dark";
  }

  applyTheme(): void {
    this.root.dataset["theme"] = this.resolvedTheme();
  }

  setSidebarTab(tab: SidebarTab): void {
    this.change({ sidebarTab: tab });
  }

  setSidebarWidth(pixels: number): void {
    this.change({ sidebarWidth: Math.round(clampWidth(pixels)) });
  }

  favouritesOf(kind: string): string[] {
    return this.current().favourites?.[kind] ?? [];
  }

  isFavourite(kind: string, id: string): boolean {
    return this.favouritesOf(kind).includes(id);
  }

  toggleFavourite(kind: string, id: string): void {
    const ids = this.favouritesOf(kind);
    const next = ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id];
    this.change({ favourites: { ...this.current().favourites, [kind]: next } });
  }

  /**
   * The merge is shallow: a patch with shortcuts or favourites must hold the complete object, or
   * the other entries are lost.
   */
  private change(patch: Prefs): void {
    // Updated before storing, so the choice holds for this session even if the write fails.
    this.current.update((prefs) => ({ ...prefs, ...patch }));
    try {
      localStorage.setItem(KEY, JSON.stringify(this.current()));
    } catch {
      // A full or closed storage costs only the memory of the choice.
    }
  }
}

function load(): Prefs {
  try {
    return readPrefs(localStorage.getItem(KEY));
  } catch {
    // Without readable storage the editor starts with the defaults.
    return {};
  }
}
