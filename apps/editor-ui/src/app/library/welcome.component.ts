import { ChangeDetectionStrategy, Component, inject, output } from "@angular/core";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { Icon } from "../ui/icon.component";
import { LibraryImport } from "./library-import";

/** The ways to a first design. */
@Component({
  selector: "section[wenuWelcome]",
  imports: [Icon],
  template: `
    <h2>Welcome to Wenucraft</h2>
    <div class="paths">
      @if (imports.canImport) {
        <section>
          <h3>Bought a design on orvane?</h3>
          <ol>
            <li>On orvane, <b>Export</b> the design. You get a file ending in <code>.orvane.json</code>.</li>
            <li>Drop that file here, or click <b>Import</b> and choose it.</li>
            <li>Wenucraft downloads its pictures and fonts once. After that it works offline.</li>
          </ol>
          <button type="button" class="import big" [disabled]="imports.importing()" (click)="imports.importDesigns()"><wenu-icon name="import" />Import a design</button>
        </section>
      }
      @if (canCreate) {
        <section>
          <h3>Start from scratch</h3>
          <p>Choose a size, such as a 5 × 7 in card, a social post or a video, and design it here.</p>
          <button type="button" class="create big" (click)="newDesign.emit()"><wenu-icon name="plus" />New design</button>
        </section>
      }
    </div>
    <p class="hint">You can also import <code>.wenu</code> packages made in Wenucraft.</p>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { class: "welcome" },
})
export class Welcome {
  readonly newDesign = output();

  protected readonly imports = inject(LibraryImport);
  protected readonly canCreate = Boolean(inject(PLATFORM_BRIDGE).createDesign);
}
