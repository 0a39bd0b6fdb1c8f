import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, output, signal } from "@angular/core";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { messageOf } from "../ui/message-of";
import { Sheet } from "../ui/sheet.component";
import { encodePicture } from "./encode-picture";

/** Saves what is selected, as it stands on the canvas, as one picture. */
@Component({
  selector: "wenu-quick-export",
  imports: [Sheet],
  templateUrl: "./quick-export.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuickExport {
  readonly done = output();

  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly bridge = inject(CanvasBridge);
  private readonly store = inject(DesignStore);
  private readonly life = inject(DestroyRef);

  protected readonly formats = [{ value: "png", label: "PNG" }, { value: "jpg", label: "JPG" }] as const;
  protected readonly scales = [1, 2, 3] as const;
  protected readonly format = signal<"png" | "jpg">("png");
  protected readonly scale = signal(1);
  protected readonly busy = signal(false);
  protected readonly error = signal<string | null>(null);
  protected readonly what = computed(() => this.bridge.selectedPicture()?.name ?? "");
  protected readonly sizeText = computed(() => {
    const size = this.bridge.selectedPicture();
    if (!size) return "";
    const times = (factor: number) => `${size.width * factor} × ${size.height * factor}`;
    return this.scale() === 1 ? `${times(1)} px` : `${times(1)} → ${times(this.scale())} px`;
  });

  protected async go(): Promise<void> {
    const id = this.store.document()?.id;
    const { exportObject } = this.platform;
    if (this.busy() || !id || !exportObject || !this.bridge.selectedPicture()) return;
    this.busy.set(true);
    this.error.set(null);
    try {
      const [format, name] = [this.format(), this.what()];
      const drawing = this.bridge.drawSelected(this.scale());
      if (!drawing) return;
      await exportObject(id, { format, bytes: await encodePicture(drawing, format), name });
      // Who put the dialog away meanwhile gets the file all the same.
      if (!this.life.destroyed) this.done.emit();
    } catch (error) {
      this.error.set(`Could not export: ${messageOf(error)}`);
    } finally {
      this.busy.set(false);
    }
  }
}
