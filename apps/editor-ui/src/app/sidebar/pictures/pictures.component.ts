import { ChangeDetectionStrategy, Component, computed, inject, signal } from "@angular/core";
import { AssetActions } from "../../media/asset-actions.component";
import { type AssetRow, AssetShelf } from "../../media/asset-shelf";
import { AssetTile } from "../../media/asset-tile.component";
import { inSteps } from "../../media/in-steps";
import { MoreInSight } from "../../media/more-in-sight.component";
import { PictureInSight } from "../../media/picture-in-sight.directive";
import { PICTURE_DRAG_TYPE, pictureDragData } from "../../media/picture-drag";
import { CanvasBridge } from "../../state/canvas-bridge";
import { DesignStore } from "../../state/design-store";
import { PLATFORM_BRIDGE } from "../../state/platform-bridge";
import { ChipRow } from "../../ui/chip-row";
import { messageOf } from "../../ui/message-of";
import { PICTURE_KINDS, nothingShown, pictureLabel, picturesShown } from "./picture-kinds";

/** The library's still pictures, to click or drag onto the page. */
@Component({
  selector: "wenu-pictures",
  imports: [AssetActions, AssetTile, ChipRow, MoreInSight, PictureInSight],
  providers: [AssetShelf],
  templateUrl: "./pictures.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Pictures {
  protected readonly shelf = inject(AssetShelf);
  protected readonly platform = inject(PLATFORM_BRIDGE);
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);

  protected readonly kinds = PICTURE_KINDS;
  protected readonly kind = signal(PICTURE_KINDS[0]!);
  protected readonly query = signal("");
  protected readonly uploading = signal(false);

  protected readonly shown = computed(() => picturesShown(this.shelf.rows(), this.kind(), this.query(), (row) => this.shelf.starred(row)));
  protected readonly nothing = computed(() => nothingShown(this.shelf.rows(), this.kind(), this.query()));
  protected readonly tiles = inSteps(this.shown, 120, () => [this.kind(), this.query()]);
  protected readonly label = pictureLabel;

  /** A clip moves, and a still picture in its place would not. */
  protected readonly canReplace = computed(() => this.bridge.selection()?.type === "image" && !this.bridge.layers().some(({ selected, video }) => selected && video));

  constructor() {
    void this.shelf.show(this.platform.listPictures, "");
  }

  protected add(row: AssetRow): void {
    void this.shelf.place(row, pictureDragData(row).element);
  }

  protected async replace(row: AssetRow, event: Event): Promise<void> {
    event.stopPropagation();
    const name = pictureDragData(row).element;
    await this.shelf.use(row, "Could not replace", async (file) => {
      const isReplaced = await this.bridge.replaceImage(file.then(({ url, mime }) => ({ url, name, mime })));
      if (!isReplaced) this.shelf.error.set("That picture could not be put in place.");
    });
  }

  protected drag({ dataTransfer }: DragEvent, row: AssetRow): void {
    if (!dataTransfer) return;
    dataTransfer.setData(PICTURE_DRAG_TYPE, JSON.stringify(pictureDragData(row)));
    dataTransfer.effectAllowed = "copy";
  }

  /** A file goes onto the page as well: the library links it to a design only while the design uses it. */
  protected async upload(): Promise<void> {
    const design = this.store.document();
    const page = this.store.pageKey();
    if (!design || !this.platform.addImage) return;
    this.uploading.set(true);
    this.shelf.error.set(null);
    try {
      const picture = await this.platform.addImage(design.id);
      if (!picture) return;
      this.bridge.leaveText();
      await this.bridge.addImage(picture.url, picture.name, picture.mime, null, page);
      this.shelf.tell(`Added ${picture.name}`);
    } catch (error) {
      this.shelf.error.set(`Could not add: ${messageOf(error)}`);
    } finally {
      this.uploading.set(false);
    }
  }
}
