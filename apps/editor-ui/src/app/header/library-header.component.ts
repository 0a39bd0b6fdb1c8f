import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { AuthStore } from "../auth/auth";
import { DesignSession } from "../session/design-session";
import { StatusLine } from "../session/status-line";
import { UpdateChip } from "../update/update-chip.component";

/** The header over the designs and the stored files. */
@Component({
  selector: "header[wenuLibraryHeader]",
  imports: [UpdateChip],
  template: `
    <strong>Wenucraft</strong>
    <span class="group nav">
      <button type="button" [class.on]="session.view() === 'library'" [attr.aria-current]="session.view() === 'library' ? 'page' : null" (click)="session.view.set('library')">Designs</button>
      <button type="button" [class.on]="session.view() === 'assets'" [attr.aria-current]="session.view() === 'assets' ? 'page' : null" (click)="session.view.set('assets')">Assets</button>
    </span>
    <span class="status" [class.failed]="status.isFailure()" role="status" [title]="status.text()">{{ status.text() }}</span>
    <wenu-update-chip />
    <span class="who"><span class="name" [title]="auth.displayName()">{{ auth.displayName() }}</span><button type="button" class="link" (click)="auth.signOut()">Sign out</button></span>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LibraryHeader {
  protected readonly auth = inject(AuthStore);
  protected readonly session = inject(DesignSession);
  protected readonly status = inject(StatusLine);
}
