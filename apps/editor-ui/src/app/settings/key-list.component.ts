/*
 * Shows the keyboard commands in groups and lets the person give one new keys or put the built-in
 * ones back. A click on a combination starts the capture, which takes the next key press, rebinds
 * the command or refuses, and leaves a message that appears above the list. The row whose id the
 * capture is editing shows that it waits.
 */
import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { EditorPrefs } from "../prefs/editor-prefs";
import { ShortcutService } from "../shortcuts/shortcuts.service";
import { KeyCapture } from "./key-capture";

/** The keyboard commands, each with the keys that it answers to. */
@Component({
  selector: "wenu-key-list",
  providers: [KeyCapture],
  template: `
    <p class="hint">Click a shortcut and press the keys you want. Shortcuts pause while you type in a field or edit text on the canvas.</p>
    @if (capture.message(); as message) { <p class="message" role="alert" [class.refused]="message.refused">{{ message.text }}</p> }
    <div class="keys">
      @for (group of shortcuts.help(); track group.group) {
        <h3>{{ group.group }}</h3>
        @for (row of group.rows; track row.id) {
          @let waits = capture.editing() === row.id;
          <div class="key-row" [class.editing]="waits">
            <span class="label">{{ row.label }}</span>
            @if (group.group === "Move") {
              <!-- One row for four commands: a new key would take one arrow of them away. -->
              <kbd>{{ row.keys }}</kbd>
            } @else {
              <button type="button" class="combo" [attr.data-shortcut]="row.id" [title]="waits ? 'Press the keys' : 'Click, then press the keys'" (click)="capture.start(row.id)">{{ waits ? "Press keys…" : row.keys }}</button>
              <button type="button" class="reset" title="Back to the built-in key" [disabled]="prefs.shortcutFor(row.id) === null" (click)="capture.reset(row.id)">Reset</button>
            }
          </div>
        }
      }
    </div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KeyList {
  /**
   * Provided by this component, so it is destroyed with the list, and its ngOnDestroy then takes
   * the key listener off the window.
   */
  protected readonly capture = inject(KeyCapture);
  protected readonly shortcuts = inject(ShortcutService);
  /**
   * A null from shortcutFor means that the command has no keys of the person's own, which disables
   * Reset.
   */
  protected readonly prefs = inject(EditorPrefs);
}
