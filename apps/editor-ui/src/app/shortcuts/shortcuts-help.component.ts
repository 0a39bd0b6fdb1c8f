import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { Sheet } from "../ui/sheet.component";
import { ShortcutService } from "./shortcuts.service";

/** Every keyboard command, with the keys that it has now. */
@Component({
  selector: "wenu-shortcuts-help",
  imports: [Sheet],
  template: `
    <wenu-sheet label="Keyboard shortcuts" [escapes]="true" (closed)="shortcuts.helpOpen.set(false)">
      <h2>Keyboard shortcuts</h2>
      <div class="list">
        <div class="cols">
          @for (group of shortcuts.help(); track group.group) {
            <section>
              <h3>{{ group.group }}</h3>
              @for (row of group.rows; track row.id) { <p class="row"><span>{{ row.label }}</span><kbd>{{ row.keys }}</kbd></p> }
            </section>
          }
        </div>
      </div>
      <p class="hint">Shortcuts pause while you type in a field or edit text on the page — Esc finishes editing.</p>
      <div class="actions"><button type="button" (click)="shortcuts.helpOpen.set(false)">Close</button></div>
    </wenu-sheet>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ShortcutsHelp {
  protected readonly shortcuts = inject(ShortcutService);
}
