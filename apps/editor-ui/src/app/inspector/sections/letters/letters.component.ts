import { ChangeDetectionStrategy, Component, inject, input } from "@angular/core";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { hex } from "../../../ui/colour";
import { Swatch } from "../../swatch.directive";

/** A colour for each letter. */
@Component({
  selector: "wenu-letters",
  imports: [Swatch],
  template: `
    <div class="letters">
      @for (letter of sel().letters; track letter.index) {
        <label class="letter" [title]="'Colour of “' + letter.ch + '”'">
          {{ letter.ch }}
          <input type="color" wenuSwatch [value]="hex(letter.color) ?? '#000000'"
            (tried)="bridge.setLetterColor(letter.index, $event, false)" (chosen)="bridge.setLetterColor(letter.index, $event)">
        </label>
      }
    </div>
    <div class="row"><button type="button" class="apply-multi" data-once title="Repeat the first line's letter colours as the customer types" (click)="bridge.applyMultipleColors()">Apply multiple colors</button></div>
    <div class="row"><button type="button" class="clear-multi" title="Every letter back to the text's colour" (click)="bridge.clearMultipleColors()">Clear multiple colors</button></div>
    @if (sel().multipleColors) { <p class="hint">The colour pattern repeats as the text changes.</p> }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Letters {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
  protected readonly hex = hex;
}
