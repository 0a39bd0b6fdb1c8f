/*
 * Lets the person choose a shape for the selected text, adjust it and lock it again. `state` joins
 * the text's style, the descriptor that fits it and whether it is open for editing; `write`,
 * `choose` and `reset` start from it and leave the bridge calls to the descriptor.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from "@angular/core";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { Slider } from "../../../ui/slider.component";
import { TransformEditing } from "./transform-editing";
import { NONE, OFFERED, shapeOf2, TRANSFORMATIONS } from "./transformations";

/** Bends the selected text, or sets it along a line. */
@Component({
  selector: "wenu-transformation",
  imports: [Slider],
  templateUrl: "./transformation.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TransformationPanel {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
  protected readonly editing = inject(TransformEditing);
  protected readonly offered = OFFERED;
  protected readonly none = NONE;
  protected readonly number = Number;

  protected readonly state = computed(() => {
    const { id, textStyle: text } = this.sel();
    // A selection with neither a curve nor a path summary has no state, and the methods below then
    // change nothing.
    if (!text?.curved && !text?.path) return null;
    const shape = shapeOf2(text);
    return { text, shape, editing: this.editing.isEditing(id, shape !== NONE) };
  });

  /** Some shapes have no dot on the board. */
  protected readonly hasHandle = computed(() => this.sel() && this.bridge.transformHandles() !== null);

  protected write(key: string, value: number | boolean | string, commit = true): void {
    const state = this.state();
    // A write to a locked shape is dropped here, whatever the template lets through.
    if (state?.editing) state.shape.write(this.bridge, state.text, key, value, commit);
  }

  protected choose(id: string): void {
    const state = this.state();
    const chosen = TRANSFORMATIONS.find((shape) => shape.id === id);
    // Choosing the present shape again stops here, so it makes no further undo step.
    if (!state || !chosen || chosen === state.shape) return;
    chosen.enable(this.bridge, state.text);
    // Without this the text would lock as soon as it has a shape, since only a text without one is
    // editable by itself.
    if (chosen !== NONE) this.edit();
  }

  protected reset(): void {
    const state = this.state();
    if (!state) return;
    NONE.enable(this.bridge, state.text);
    this.confirm();
  }

  protected confirm(): void {
    if (this.sel().id) this.editing.confirm(this.sel().id);
  }

  protected edit(): void {
    if (this.sel().id) this.editing.edit(this.sel().id);
  }
}
