/*
 * Links a picture with the text or shape that it shows through, whichever of the two is selected.
 * The selection's mask summary decides which half of the template appears: a holder can take an
 * image from the page or from the computer, a picture can pick a holder. Either way ends in
 * `bridge.maskImage`, with the holder's id first and the picture's second. Choices, releases and
 * files pass through `run`, which clears the old error and shows a new one in the panel.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from "@angular/core";
import { CanvasBridge, type ChosenPicture, type SelectionSummary } from "../../../state/canvas-bridge";
import { DesignStore } from "../../../state/design-store";
import { PLATFORM_BRIDGE } from "../../../state/platform-bridge";
import { messageOf } from "../../../ui/message-of";

/** Shows a picture through a text or a shape, from either side. */
@Component({
  selector: "wenu-mask",
  template: `
    @let now = mask();
    @if (now.role === "mask") {
      @if (now.filled; as filled) {
        <p class="line">Filled with <em dir="auto">{{ filled.name }}</em></p>
        <div class="row"><button type="button" class="mask-release" (click)="release()">Release image</button></div>
        <label class="switch check"><input #invert type="checkbox" class="mask-invert" [checked]="now.inverted" (change)="bridge.setMaskInverted(sel().id, invert.checked)">Invert — cut this shape out of the image</label>
      } @else {
        <p class="hint">Show an image through this {{ sel().zunType === "text" ? "text" : "shape" }}.</p>
        @if (now.images.length) {
          <label>
            Image on this page
            <select #images class="mask-image" (change)="choose(images, 'mask')">
              <option value="" selected>Choose…</option>
              @for (image of now.images; track image.id) { <option [value]="image.id">{{ image.name }}</option> }
            </select>
          </label>
        }
        @if (canPick) {
          <div class="row"><button type="button" class="mask-from-file" [disabled]="busy()" (click)="fillFromFile()">{{ busy() ? "…" : "Image from your computer" }}</button></div>
        }
      }
    } @else {
      @if (now.clippedTo; as holder) {
        <p class="line">Clipped to <em dir="auto">{{ holder.name }}</em></p>
        <div class="row"><button type="button" class="mask-release" (click)="release()">Release</button></div>
      } @else if (now.masks.length) {
        <label>
          Clip to a text or shape
          <select #targets class="mask-target" (change)="choose(targets, 'image')">
            <option value="" selected>Choose…</option>
            @for (target of now.masks; track target.id) { <option [value]="target.id">{{ target.name }}</option> }
          </select>
        </label>
      } @else {
        <p class="hint">Add a text or a shape to clip this image to it.</p>
      }
    }
    @if (error(); as message) { <p class="note" role="alert">{{ message }}</p> }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MaskPanel {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
  private readonly store = inject(DesignStore);
  private readonly platform = inject(PLATFORM_BRIDGE);

  /**
   * Needs a selection that has a mask summary: the template reads `now.role` straight away.
   */
  protected readonly mask = computed(() => this.sel().mask!);
  /**
   * Looked up once, when the panel is built; without `addImage` the button for a file is left out.
   */
  protected readonly canPick = Boolean(this.platform.addImage);
  /** A picture from the computer is on its way. */
  protected readonly busy = signal(false);
  protected readonly error = signal<string | null>(null);

  /** The list is for choosing only: it shows no state. */
  protected choose(list: HTMLSelectElement, role: "mask" | "image"): void {
    // Read before the list is reset, or `other` would be empty. The reset lets the same entry be
    // chosen again, and setting a value by code raises no change event, so `choose` isn't called
    // twice.
    const other = list.value;
    list.value = "";
    const { id } = this.sel();
    // Text "t" selected and picture "p" chosen, or the other way round: both call `maskImage("t",
    // "p")`. The "Choose…" entry has an empty value and does nothing.
    if (other) void this.run(() => (role === "mask" ? this.bridge.maskImage(id, other) : this.bridge.maskImage(other, id)));
  }

  protected release(): void {
    void this.run(async () => this.bridge.releaseMask(this.sel().id));
  }

  protected async fillFromFile(): Promise<void> {
    // Design, page and id are all taken before the first wait, so the picture goes to the page
    // where it was asked for.
    const design = this.store.document();
    const page = this.store.pageKey();
    // The new picture is selected meanwhile.
    const { id } = this.sel();
    if (!design || !this.platform.addImage) return;
    this.busy.set(true);
    await this.run(async () => {
      const file = await this.platform.addImage!(design.id);
      // `fillWith` has already started when its promise is handed to `beforeUndo`. Without a file
      // nothing is added.
      if (file) await this.bridge.beforeUndo(this.fillWith(file, id, page));
    });
    // Reached after a failure too, because `run` catches what the task throws; otherwise the
    // button would stay disabled.
    this.busy.set(false);
  }

  private async fillWith({ url, name, mime }: ChosenPicture, id: string, page: number | null): Promise<void> {
    const picture = await this.bridge.addImage(url, name, mime, null, page);
    // Masking needs the id that `addImage` gives back; without one the holder stays as it was.
    if (picture) await this.bridge.maskImage(id, picture);
  }

  private async run(task: () => Promise<void>): Promise<void> {
    this.error.set(null);
    try {
      await task();
    } catch (error) {
      this.error.set(messageOf(error));
    }
  }
}
