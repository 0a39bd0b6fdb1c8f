import { ChangeDetectionStrategy, Component, Injector, afterNextRender, computed, inject, signal } from "@angular/core";
import { InspectorSections } from "../../inspector/inspector-sections";
import { CanvasBridge, type LayerRow } from "../../state/canvas-bridge";
import { Drawn } from "../../ui/drawn";
import { Icon } from "../../ui/icon.component";
import { placeAfterDrop } from "./place-after-drop";

const KINDS = {
  text: { text: "T", icon: "text" },
  image: { text: "▣", icon: "image" },
  shape: { text: "◇", icon: "kind-shape" },
  group: { text: "▤", icon: "kind-group" },
  other: { text: "•", icon: "rect" },
} as const;

const KIND_OF: Record<string, keyof typeof KINDS> = {
  text: "text", textbox: "text", "i-text": "text", image: "image", shape: "shape", rect: "shape", ellipse: "shape", line: "shape", group: "group",
};

/** What lies on the page, the topmost first: to pick, to put in order, to hide and to lock. */
@Component({
  selector: "wenu-layers",
  imports: [Drawn, Icon],
  templateUrl: "./layers.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Layers {
  protected readonly bridge = inject(CanvasBridge);
  private readonly sections = inject(InspectorSections);
  private readonly injector = inject(Injector);

  protected readonly rows = this.bridge.layers;
  /** Of the elements: the print edge is no step on anybody's way. */
  protected readonly topmost = computed(() => this.rows().find(({ isAid }) => !isAid));
  protected readonly lowest = computed(() => this.rows().findLast(({ isAid }) => !isAid));
  protected readonly hasBackground = computed(() => Boolean(this.bridge.background().color || this.bridge.background().image));

  protected readonly dragging = signal<string | null>(null);
  /** Where a drop would land: in front of that row's element, or behind it. */
  protected readonly dropAt = signal<{ id: string; above: boolean } | null>(null);

  protected kindOf({ zunType, type }: LayerRow) {
    return KINDS[KIND_OF[zunType || type] ?? "other"];
  }

  /** The row is taken out and put in further up. Whoever pressed the button by a key goes on from there, at the top from the row's name. */
  protected bringForward({ id }: LayerRow, { detail, currentTarget }: MouseEvent, name: HTMLElement): void {
    const button = currentTarget as HTMLButtonElement;
    this.bridge.moveLayer(id, true);
    if (!detail) afterNextRender(() => (button.disabled ? name : button).focus(), { injector: this.injector });
  }

  /** The inspector then shows the page. */
  protected pickBackground(): void {
    this.bridge.clearSelection();
    this.sections.setAll(["background"], false);
  }

  protected dragStart({ id }: LayerRow, { dataTransfer }: DragEvent): void {
    if (!id) return;
    this.dragging.set(id);
    dataTransfer?.setData("application/x-wenu-layer", id);
    if (dataTransfer) dataTransfer.effectAllowed = "move";
  }

  /** Only rows of this list land here, no pictures and no files. Asked as the pointer comes in, too: who lets go at once is never asked again. */
  protected dragOver({ id }: LayerRow, event: DragEvent): void {
    if (!this.dragging()) return;
    event.preventDefault();
    event.dataTransfer!.dropEffect = "move";
    this.dropAt.set(this.dragging() === id ? null : { id, above: isAbove(event) });
  }

  protected drop(target: LayerRow, event: DragEvent): void {
    event.preventDefault();
    const dragged = this.rows().find(({ id }) => id === this.dragging());
    this.dragEnd();
    if (dragged && dragged.id !== target.id) this.bridge.moveLayerTo(dragged.id, placeAfterDrop(dragged.index, target.index, isAbove(event)));
  }

  protected dragEnd(): void {
    this.dragging.set(null);
    this.dropAt.set(null);
  }
}

/** Whether the pointer is in the upper half of the row. */
function isAbove({ currentTarget, clientY }: DragEvent): boolean {
  const { top, height } = (currentTarget as Element).getBoundingClientRect();
  return clientY < top + height / 2;
}
