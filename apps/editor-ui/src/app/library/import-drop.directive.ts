import { Directive, inject, signal } from "@angular/core";
import { StatusLine } from "../session/status-line";
import { LibraryImport } from "./library-import";

/** Takes packages and shop exports that are dropped on the screen. */
@Directive({
  host: { "(dragenter)": "enter($event)", "(dragover)": "accept($event)", "(dragleave)": "leave()", "(drop)": "drop($event)" },
})
export class ImportDrop {
  private readonly imports = inject(LibraryImport);
  private readonly status = inject(StatusLine);
  private readonly over = signal(false);

  readonly dropping = this.over.asReadonly();
  /** Each element that the pointer enters on the way counts. */
  private depth = 0;

  protected enter(event: DragEvent): void {
    if (!this.imports.canImport) return;
    event.preventDefault();
    this.depth += 1;
    this.over.set(true);
  }

  protected accept(event: DragEvent): void {
    if (this.imports.canImport) event.preventDefault();
  }

  protected leave(): void {
    this.depth = Math.max(0, this.depth - 1);
    if (this.depth === 0) this.over.set(false);
  }

  protected async drop(event: DragEvent): Promise<void> {
    if (!this.imports.canImport) return;
    event.preventDefault();
    this.depth = 0;
    this.over.set(false);
    const paths = await Promise.all(Array.from(event.dataTransfer?.files ?? [], pathOf));
    const importable = paths.filter((path): path is string => typeof path === "string" && /\.(wenu|json)$/i.test(path));
    if (importable.length) await this.imports.importDesigns(importable);
    else this.status.tell("Only .wenu packages and orvane exports (.orvane.json) can be imported.");
  }
}

/** Some hosts tell a dropped file's place on the file itself. */
const pathOf = (file: File): unknown => globalThis.wenu?.pathForFile?.(file) ?? (file as { path?: unknown }).path;
