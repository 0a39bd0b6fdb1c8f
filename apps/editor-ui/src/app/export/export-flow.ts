import { Injectable, computed, inject, linkedSignal, signal } from "@angular/core";
import { DesignSaver } from "../session/design-saver";
import { DesignSession } from "../session/design-session";
import { StatusLine } from "../session/status-line";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import type { ExportChoice } from "./export-choice";
import { outcome } from "./export-outcome";
import { exportSizeOf } from "./export-size";

/** As many as the status line shows in a narrow window. */
const STATUS_LETTERS = 50;

const CLOSES = "The window closes once the export is finished. Close it again to give the export up.";

/** A sentence that a person should read after an export. */
interface ExportNote {
  message: string;
  /** The written file that it is about. */
  file?: string;
}

/** Exports the open design as chosen. Exporters read the library, so what is on the canvas is saved first. */
@Injectable({ providedIn: "root" })
export class ExportFlow {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly saver = inject(DesignSaver);
  private readonly status = inject(StatusLine);
  private readonly view = inject(DesignSession).view;
  /** A file is being written: it would be lost with the window. */
  readonly running = signal(false);
  private ended: Promise<boolean> = Promise.resolve(true);
  private waited = false;

  readonly busy = computed(() => this.running() || this.saver.saving());
  /** The file written last; forgotten when the editor is left. */
  readonly exported = linkedSignal<unknown, string | null>({ source: this.view, computation: () => null });
  /** What an export has to say beyond its line, while its design is open. */
  readonly notes = linkedSignal<unknown, ExportNote[]>({ source: () => this.view() === "editor" && this.store.document()?.id, computation: () => [] });
  /** Null while nothing can be exported. */
  readonly size = computed(() => {
    const design = this.store.document();
    return design && this.platform.exportPdf ? exportSizeOf(design, Boolean(this.platform.exportVideo)) : null;
  });

  /** False when it failed. */
  exportAs(choice: ExportChoice): Promise<boolean> {
    this.waited = false;
    return (this.ended = this.start(choice));
  }

  /** The window is to be closed: it waits for the export, and stays to tell of a failure. Who asks again gives the export up. */
  async mayClose(): Promise<boolean> {
    if (!this.running() || this.waited) return true;
    this.waited = true;
    this.status.tell(CLOSES);
    this.notes.set([{ message: CLOSES }]);
    return (await this.ended) && this.waited;
  }

  /** The window is to stay after all, also when the export ends. */
  stay(): void {
    this.waited = false;
    if (this.status.text() === CLOSES) this.status.tell("");
    this.notes.update((notes) => notes.filter(({ message }) => message !== CLOSES));
  }

  private async start(choice: ExportChoice): Promise<boolean> {
    const id = this.store.document()?.id;
    if (!id || (this.bridge.dirty() && !(await this.saver.save()))) return false;
    this.exported.set(null);
    this.notes.set([]);
    this.running.set(true);
    try {
      await this.run(id, choice);
      return true;
    } catch (error) {
      this.status.failed("Export failed", error);
      const message = this.status.text();
      this.notes.set(message.length > STATUS_LETTERS ? [{ message }] : []);
      return false;
    } finally {
      this.running.set(false);
    }
  }

  /** Shows the file in the system's file browser. */
  reveal(file: string): void {
    void this.status.attempt("Could not show the file", async () => this.platform.revealFile?.(file));
  }

  private run(id: string, choice: ExportChoice): Promise<void> {
    const { exportPdf, exportImage, exportSvg, exportCricut, exportVideo } = this.platform;
    switch (choice.format) {
      case "pdf": {
        const { format: _, ...options } = choice;
        return this.report("Rendering PDF…", exportPdf && (() => exportPdf(id, options)), outcome.pdf);
      }
      case "svg": {
        const { format: _, ...options } = choice;
        return this.report("Writing SVG…", exportSvg && (() => exportSvg(id, options)), outcome.svg);
      }
      case "cricut": {
        const { format: _, ...options } = choice;
        const underWay = options.mode === "cut" ? "Writing the cut file…" : "Rendering for Print then Cut…";
        return this.report(underWay, exportCricut && (() => exportCricut(id, options)), outcome.cricut);
      }
      case "video":
        return this.report("Recording video…", exportVideo && (() => exportVideo(id, { audio: choice.audio })), outcome.video);
      default: {
        const label = choice.format === "jpeg" ? "JPG" : "PNG";
        return this.report(`Rendering ${label}…`, exportImage && (() => exportImage(id, choice)), (result) => outcome.images(result, label));
      }
    }
  }

  /** Without `start` the host doesn't offer this export; it answers null when the person has closed the save dialog. */
  private async report<R extends { files: string[]; problems?: ExportNote[] }>(underWay: string, start: (() => Promise<R | null>) | undefined, tell: (result: R) => string): Promise<void> {
    if (!start) return;
    this.status.tell(underWay);
    const result = await start();
    this.status.tell(result ? tell(result) : "");
    this.exported.set(result?.files[0] ?? null);
    this.notes.set(result?.problems ?? []);
  }
}
