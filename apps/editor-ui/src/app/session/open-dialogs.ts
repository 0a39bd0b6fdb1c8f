import { Injectable, signal } from "@angular/core";

/** Dialogs over the whole window that other screens open. */
@Injectable({ providedIn: "root" })
export class OpenDialogs {
  readonly qr = signal(false);
  readonly quickExport = signal(false);
  readonly settings = signal(false);
}
