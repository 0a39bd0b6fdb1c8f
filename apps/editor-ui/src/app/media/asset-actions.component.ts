import { ChangeDetectionStrategy, Component, computed, inject, input, output, signal } from "@angular/core";
import type { PictureRemoval } from "@wenucraft/bridge";
import { EditorPrefs } from "../prefs/editor-prefs";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { FocusHere } from "../ui/focus-here.directive";
import { messageOf } from "../ui/message-of";
import { PopupMenu } from "../ui/popup-menu.component";
import { Sheet } from "../ui/sheet.component";
import type { AssetChange, AssetRow } from "./asset-shelf";

const WORDS = {
  picture: { one: "picture", many: "Pictures" },
  clip: { one: "clip", many: "Clips" },
  track: { one: "track", many: "Tracks" },
};

const SHOWN = 3;

/** The menu of one stored file. What it does is done to the file itself, in every design. */
@Component({
  selector: "wenu-asset-actions",
  imports: [FocusHere, PopupMenu, Sheet],
  templateUrl: "./asset-actions.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AssetActions {
  readonly kind = input<keyof typeof WORDS>("picture");
  readonly changed = output<AssetChange>();
  /** Why a rename or a save failed. */
  readonly failed = output<string>();

  protected readonly platform = inject(PLATFORM_BRIDGE);
  private readonly prefs = inject(EditorPrefs);

  protected readonly word = computed(() => WORDS[this.kind()]);
  private readonly asset = signal<AssetRow | null>(null);
  protected readonly starred = computed(() => this.prefs.isFavourite("picture", this.asset()?.hash ?? ""));
  protected readonly menuAt = signal<DOMRect | null>(null);
  protected readonly renaming = signal(false);
  protected readonly newName = signal("");
  protected readonly deleting = signal<Pick<PictureRemoval, "usedBy"> | null>(null);

  /** `event` is the press on a tile's "⋯": the tile itself doesn't hear of it. */
  openFor(row: AssetRow, event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    this.asset.set(row);
    this.menuAt.set((event.target as Element).getBoundingClientRect());
  }

  protected star(event: Event): void {
    event.stopPropagation();
    this.menuAt.set(null);
    this.prefs.toggleFavourite("picture", this.asset()!.hash);
    this.changed.emit({ note: "", reload: false });
  }

  protected askRename(): void {
    this.menuAt.set(null);
    this.newName.set(this.asset()?.name ?? "");
    this.renaming.set(true);
  }

  protected async reallyRename(): Promise<void> {
    this.renaming.set(false);
    const name = this.newName().trim();
    await this.attempt("Could not rename", async ({ hash }) => {
      if (!this.platform.renamePicture) return;
      await this.platform.renamePicture(hash, name);
      this.changed.emit({ note: name ? `Renamed to ${name}` : "Name cleared", reload: true });
    });
  }

  protected async saveToComputer(): Promise<void> {
    this.menuAt.set(null);
    await this.attempt("Could not save", async ({ hash, ext, name }) => {
      const saved = await this.platform.savePicture?.(hash, ext, name ?? "");
      if (saved) this.changed.emit({ note: `Saved to ${saved.path}`, reload: false });
    });
  }

  /** A file that no design uses goes at once; the library names the designs of any other. */
  protected async askDelete(): Promise<void> {
    this.menuAt.set(null);
    await this.attempt("Could not delete", async ({ hash }) => {
      const answer = await this.platform.removePicture?.(hash);
      if (answer?.removed) this.changed.emit({ note: "Deleted.", reload: true });
      else if (answer) this.deleting.set(answer);
    });
  }

  protected async reallyDelete({ usedBy }: Pick<PictureRemoval, "usedBy">, force: boolean): Promise<void> {
    this.deleting.set(null);
    await this.attempt("Could not delete", async ({ hash }) => {
      const answer = await this.platform.removePicture?.(hash, { force });
      const gone = force && usedBy.length ? "Removed. The designs that used it will say so when you open them." : "Deleted.";
      this.changed.emit({ note: answer?.removed ? gone : `That ${this.word().one} could not be removed.`, reload: true });
    });
  }

  protected names(designs: { name: string }[]): string {
    const left = designs.length - SHOWN;
    return [...designs.slice(0, SHOWN).map(({ name }) => name), ...(left > 0 ? [`and ${left} more`] : [])].join(", ");
  }

  private async attempt(failed: string, run: (asset: AssetRow) => Promise<void>): Promise<void> {
    const asset = this.asset();
    if (!asset) return;
    try {
      await run(asset);
    } catch (error) {
      this.failed.emit(`${failed}: ${messageOf(error)}`);
    }
  }
}
