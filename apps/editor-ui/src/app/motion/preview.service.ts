import { Injectable, signal } from "@angular/core";

/** Whether the open design is being watched. */
@Injectable({ providedIn: "root" })
export class PreviewState {
  readonly open = signal(false);
}
