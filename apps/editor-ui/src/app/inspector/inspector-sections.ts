import { Injectable, signal } from "@angular/core";

type Collapsed = Readonly<Record<string, unknown>>;

/** Which groups of the inspector are collapsed; kept, so that a group stays as the person left it. */
@Injectable({ providedIn: "root" })
export class InspectorSections {
  static readonly KEY = "wenu.inspector.collapsed";
  static readonly DEFAULT_COLLAPSED: readonly string[] = ["pattern", "motion", "soundtrack", "follow"];

  readonly collapsed = signal<Collapsed>(this.load());

  isCollapsed(key: string): boolean {
    const map = this.collapsed();
    return Object.hasOwn(map, key) ? Boolean(map[key]) : InspectorSections.DEFAULT_COLLAPSED.includes(key);
  }

  toggle(key: string): void {
    this.set({ [key]: !this.isCollapsed(key) });
  }

  setAll(keys: readonly string[], collapsed: boolean): void {
    this.set(Object.fromEntries(keys.map((key) => [key, collapsed])));
  }

  private set(patch: Record<string, boolean>): void {
    this.collapsed.update((map) => ({ ...map, ...patch }));
    try {
      localStorage.setItem(InspectorSections.KEY, JSON.stringify(this.collapsed()));
    } catch {
      // A full or closed storage costs only the memory of it.
    }
  }

  private load(): Collapsed {
    try {
      const stored: unknown = JSON.parse(localStorage.getItem(InspectorSections.KEY) || "{}");
      return typeof stored === "object" && stored !== null ? { ...stored } : {};
    } catch {
      return {};
    }
  }
}
