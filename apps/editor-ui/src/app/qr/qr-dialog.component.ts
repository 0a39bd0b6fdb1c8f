import { ChangeDetectionStrategy, Component, computed, inject, output, signal } from "@angular/core";
import { DomSanitizer } from "@angular/platform-browser";
import { FocusHere } from "../ui/focus-here.directive";
import { Sheet } from "../ui/sheet.component";
import { QR_LEVELS, type QrLevel, qrSvg } from "./qr-svg";

/** A link or a text becomes a code for phones; the person sees it before it is added. */
@Component({
  selector: "wenu-qr-dialog",
  imports: [FocusHere, Sheet],
  template: `
    <wenu-sheet label="QR code" [escapes]="true" (closed)="cancel.emit()">
      <h2>QR code</h2>
      <label>Link or text<textarea #typed class="qr-text" rows="2" placeholder="https://… — an RSVP form, a map, a registry" wenuFocusHere [value]="text()" (input)="text.set(typed.value)"></textarea></label>
      <div class="options">
        <label>Error correction
          <select #levels class="qr-level" (change)="level.set(choices[levels.selectedIndex]!.level)">
            @for (choice of choices; track choice.level) { <option [value]="choice.level" [selected]="choice.level === level()">{{ choice.label }}</option> }
          </select>
        </label>
        <label>Colour<input #colour type="color" class="qr-color swatch" [value]="color()" (input)="color.set(colour.value)"></label>
      </div>
      <label class="check"><input #white type="checkbox" class="qr-bg" [checked]="background()" (change)="background.set(white.checked)">White background</label>
      <div class="preview" [class.empty]="!made().svg">
        @if (made().svg) { <div [innerHTML]="preview()"></div> } @else { Type a link to see the code }
      </div>
      @if (made().error; as error) { <p class="error" role="alert">{{ error }}</p> }
      <p class="hint">Keep it dark on light for scanners. Test it with a phone before printing.</p>
      <div class="actions">
        <button type="button" (click)="cancel.emit()">Cancel</button>
        <button type="button" class="primary qr-add" [disabled]="!made().svg" (click)="add.emit({ svg: made().svg, text: text().trim() })">Add to page</button>
      </div>
    </wenu-sheet>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QrDialog {
  readonly add = output<{ svg: string; text: string }>();
  readonly cancel = output();

  private readonly sanitizer = inject(DomSanitizer);
  protected readonly choices = QR_LEVELS;
  protected readonly text = signal("");
  protected readonly level = signal<QrLevel>("M");
  protected readonly color = signal("#000000");
  protected readonly background = signal(true);

  protected readonly made = computed((): { svg: string; error?: string } => {
    const text = this.text().trim();
    if (!text) return { svg: "" };
    try {
      return { svg: qrSvg(text, { level: this.level(), color: this.color(), background: this.background() ? "#ffffff" : undefined }) };
    } catch {
      return { svg: "", error: "That is too long for a QR code — shorten the link." };
    }
  });
  /** Made of squares and a colour only: what was typed never enters it. */
  protected readonly preview = computed(() => this.sanitizer.bypassSecurityTrustHtml(this.made().svg));
}
