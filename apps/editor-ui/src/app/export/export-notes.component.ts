import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { ExportFlow } from "./export-flow";

/** Says in full what the status line has no room for: why an export failed, or what of it can't be cut. */
@Component({
  selector: "wenu-export-notes",
  template: `
    @if (exports.notes().length) {
      <div class="banner export-notes" role="status">
        <ul>
          @for (note of exports.notes(); track $index) {
            <li>@if (note.file) { <b>{{ note.file }}</b>: } {{ note.message }}</li>
          }
        </ul>
        <button type="button" class="link" (click)="exports.notes.set([])">Dismiss</button>
      </div>
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ExportNotes {
  protected readonly exports = inject(ExportFlow);
}
