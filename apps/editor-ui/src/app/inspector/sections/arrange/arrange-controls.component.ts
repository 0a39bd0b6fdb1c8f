import { ChangeDetectionStrategy, Component, inject, input } from "@angular/core";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { Drawn } from "../../../ui/drawn";

/** The element's place between the others, from front to back. */
@Component({
  selector: "wenu-arrange-controls",
  imports: [Drawn],
  template: `
    @if (sel().type === "group" && sel().zunType === "group") {
      <div class="row"><button type="button" class="ungroup" title="Ungroup (⇧⌘G)" (click)="bridge.ungroup()">Ungroup</button></div>
    }
    <div class="row icons">
      <button type="button" wenuDrawn="to-front" title="Bring to front" (click)="bridge.order('bring_to_front')">⤒</button>
      <button type="button" wenuDrawn="forward" title="Bring forward" (click)="bridge.order('bring_forward')">↑</button>
      <button type="button" wenuDrawn="backward" title="Send backward" (click)="bridge.order('bring_backward')">↓</button>
      <button type="button" wenuDrawn="to-back" title="Send to back" (click)="bridge.order('send_to_back')">⤓</button>
    </div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ArrangeControls {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
}
