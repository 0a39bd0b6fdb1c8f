import { NgComponentOutlet, NgTemplateOutlet } from "@angular/common";
import { ChangeDetectionStrategy, Component, computed, inject, signal } from "@angular/core";
import { EditorPrefs } from "../prefs/editor-prefs";
import { SIDEBAR_MAX, SIDEBAR_MIN, type SidebarTab, clampWidth } from "../prefs/stored-prefs";
import { DesignStore } from "../state/design-store";
import { Drawn } from "../ui/drawn";
import { Icon } from "../ui/icon.component";
import { openShapesForShape } from "./open-shapes-for-shape";
import { toolsFor } from "./tools";

/** The editor's left edge: a rail of tools, and at most one of their panels. */
@Component({
  selector: "wenu-sidebar",
  imports: [Drawn, Icon, NgComponentOutlet, NgTemplateOutlet],
  templateUrl: "./sidebar.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Sidebar {
  private readonly prefs = inject(EditorPrefs);
  private readonly store = inject(DesignStore);

  private readonly tools = computed(() => toolsFor(this.store.isVideo()));
  protected readonly topTools = computed(() => this.tools().filter(({ foot }) => !foot));
  protected readonly footTools = computed(() => this.tools().filter(({ foot }) => foot));
  /** None where the design doesn't offer the tool that was open last. */
  protected readonly open = computed(() => this.tools().find(({ tab }) => tab === this.prefs.sidebarTab()) ?? null);

  private readonly dragging = signal<number | null>(null);
  protected readonly width = computed(() => this.dragging() ?? this.prefs.sidebarWidth());
  protected readonly min = SIDEBAR_MIN;
  protected readonly max = SIDEBAR_MAX;

  constructor() {
    openShapesForShape();
  }

  protected choose(tab: SidebarTab): void {
    this.prefs.setSidebarTab(tab === this.open()?.tab ? null : tab);
  }

  protected nudge(by: number, event: Event): void {
    event.preventDefault();
    const from = by < 0 ? shownWidth(event.currentTarget as HTMLElement) : this.width();
    this.prefs.setSidebarWidth(from + by);
  }

  /** The width is stored once, when the drag ends. */
  protected startDrag(press: PointerEvent): void {
    press.preventDefault();
    const grip = press.currentTarget as HTMLElement;
    const from = grip.getBoundingClientRect().right - shownWidth(grip);
    const listening = new AbortController();
    const { signal } = listening;
    try {
      grip.setPointerCapture(press.pointerId);
    } catch {
      // A press that is over already can't be captured.
    }
    const end = () => {
      listening.abort();
      const reached = this.dragging();
      this.dragging.set(null);
      if (reached !== null) this.prefs.setSidebarWidth(reached);
    };
    window.addEventListener("pointermove", ({ clientX }) => this.dragging.set(clampWidth(clientX - from)), { signal });
    window.addEventListener("pointerup", end, { signal });
    window.addEventListener("pointercancel", end, { signal });
  }
}

/** Of the panel before the divider: in a narrow window it is narrower than the person chose. */
const shownWidth = (grip: HTMLElement): number => grip.previousElementSibling!.getBoundingClientRect().width;
