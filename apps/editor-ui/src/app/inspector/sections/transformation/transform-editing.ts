import { Injectable, signal } from "@angular/core";

/** Which texts are open for shaping; the controls of the others are locked, so that a finished shape isn't changed by accident. */
@Injectable({ providedIn: "root" })
export class TransformEditing {
  readonly open = signal<ReadonlySet<string>>(new Set());

  isEditing(id: string, hasShape: boolean): boolean {
    return id !== "" && (!hasShape || this.open().has(id));
  }

  edit(id: string): void {
    this.open.update((ids) => new Set(ids).add(id));
  }

  confirm(id: string): void {
    this.open.update((ids) => new Set([...ids].filter((other) => other !== id)));
  }
}
