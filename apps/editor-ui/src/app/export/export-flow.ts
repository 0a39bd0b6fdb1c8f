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

/** Exports the open design as chosen. Exporters read the library, so what is on the canvas is saved first. */
@Injectable({ providedIn: "root" })
export class ExportFlow {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly saver = inject(DesignSaver);
  private readonly status = inject(StatusLine);
  private readonly running = signal(false);

  readonly busy = computed(() => this.running() || this.saver.saving());
  /** The file written last; forgotten when the editor is left. */
  readonly exported = linkedSignal<unknown, string | null>({ source: inject(DesignSession).view, computation: () => null });
  /** Null while nothing can be exported. */
  readonly size = computed(() => {
    const design = this.store.document();
    return design && this.platform.exportPdf ? exportSizeOf(design, Boolean(this.platform.exportVideo)) : null;
  });

  async exportAs(choice: ExportChoice): Promise<void> {
    const id = this.store.document()?.id;
    if (!id || (this.bridge.dirty() && !(await this.saver.save()))) return;
    this.exported.set(null);
    this.running.set(true);
    try {
      await this.run(id, choice);
    } catch (error) {
      this.status.failed("Export failed", error);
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
  private async report<R extends { files: string[] }>(underWay: string, start: (() => Promise<R | null>) | undefined, tell: (result: R) => string): Promise<void> {
    if (!start) return;
    this.status.tell(underWay);
    const result = await start();
    this.status.tell(result ? tell(result) : "");
    this.exported.set(result?.files[0] ?? null);
  }
}
