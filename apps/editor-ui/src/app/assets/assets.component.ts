import { ChangeDetectionStrategy, Component, computed, inject, signal } from "@angular/core";
import type { AssetListRow, AssetTotals } from "@wenucraft/bridge";
import { PictureInSight } from "../media/picture-in-sight.directive";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { Icon } from "../ui/icon.component";
import { messageOf } from "../ui/message-of";
import { FontFaces } from "../state/fonts/font-faces";
import { storageSummary } from "./storage-summary";

/** Every file that the library stores, how many designs use it, and a way to be rid of the unused ones. */
@Component({
  selector: "wenu-assets",
  imports: [Icon, PictureInSight],
  templateUrl: "./assets.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Assets {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly fonts = new FontFaces();
  private turn = 0;

  protected readonly assets = signal<AssetListRow[]>([]);
  protected readonly orphansOnly = signal(false);
  protected readonly totals = signal<AssetTotals>({ files: 0, bytes: 0, uses: 0, saved: 0 });
  protected readonly orphanCount = signal(0);
  protected readonly loading = signal(true);
  protected readonly busy = signal(false);
  protected readonly error = signal<string | null>(null);
  /** Pictures that turned out to be none, by their hashes. */
  protected readonly unreadable = signal<ReadonlySet<string>>(new Set());
  protected readonly summary = computed(() => storageSummary(this.totals()));

  constructor() {
    void this.load();
  }

  protected toggleOrphans(): void {
    this.orphansOnly.update((only) => !only);
    void this.load();
  }

  /** The main process asks before it deletes. */
  protected async reclaim(): Promise<void> {
    const { reclaimAssets } = this.platform;
    if (!reclaimAssets) return;
    this.busy.set(true);
    try {
      await reclaimAssets();
      await this.load();
    } catch (error) {
      this.error.set(messageOf(error));
    } finally {
      this.busy.set(false);
    }
  }

  protected cannotShow({ hash }: AssetListRow): void {
    this.unreadable.update((hashes) => new Set(hashes).add(hash));
  }

  protected fontFamily(file: AssetListRow): string {
    return this.fonts.family(file);
  }

  protected kilobytes({ bytes }: AssetListRow): number {
    return Math.round(bytes / 1024);
  }

  /** The answer for the filter that is set now counts, not the one that comes last. */
  private async load(): Promise<void> {
    const { listAssets, assetTotals } = this.platform;
    const turn = ++this.turn;
    const orphansOnly = this.orphansOnly();
    this.loading.set(true);
    this.error.set(null);
    try {
      const [files, totals, unused] = await Promise.all([listAssets?.(orphansOnly), assetTotals?.(orphansOnly), assetTotals?.(true)]);
      if (turn !== this.turn) return;
      this.assets.set(files ?? []);
      if (totals) this.totals.set(totals);
      this.orphanCount.set(unused?.files ?? 0);
    } catch (error) {
      if (turn === this.turn) this.error.set(messageOf(error));
    } finally {
      if (turn === this.turn) this.loading.set(false);
    }
  }
}
