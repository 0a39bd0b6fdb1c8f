import { Injectable, signal } from "@angular/core";

/** A habit of the person, not of an element: it stays when another is selected. */
@Injectable()
export class SizeHabit {
  /** Width and height change together. */
  readonly keepRatio = signal(true);
}
