import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { DesignSession } from "../session/design-session";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";

/** Says that pictures of the open design are gone: an element that draws nothing would only be found out on paper. */
@Component({
  selector: "wenu-missing-pictures",
  template: `
    @if (session.missing().length; as count) {
      @if (!session.missingSettled()) {
        <div class="banner missing" role="status">
          <p><b>{{ count }} {{ session.missingKind() }}{{ count === 1 ? "" : "s" }} used here {{ count === 1 ? "is" : "are" }} no longer in your library</b> — {{
            count === 1 ? "it was" : "they were" }} deleted. Nothing is {{ session.missingKind() === "file" ? "drawn or played" : "drawn" }} where {{ count === 1 ? "it" : "they" }} used to be.</p>
          @if (canDrop) {
            <button type="button" class="fix" [disabled]="session.dropping()" (click)="session.dropMissing()">{{ session.dropping() ? "Removing…" : "Take them out" }}</button>
          }
          <button type="button" class="link" (click)="session.missingSettled.set(true)">Leave them for now</button>
        </div>
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MissingPictures {
  protected readonly session = inject(DesignSession);
  protected readonly canDrop = Boolean(inject(PLATFORM_BRIDGE).dropMissingAssets);
}
