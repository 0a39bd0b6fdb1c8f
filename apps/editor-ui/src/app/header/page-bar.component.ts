import { ChangeDetectionStrategy, Component, computed, inject } from "@angular/core";
import { BoardZoom } from "../session/board-zoom";
import { PageCommands } from "../session/page-commands";
import { DesignStore } from "../state/design-store";
import { Icon } from "../ui/icon.component";

/** Pages and zoom, under the canvas. */
@Component({
  selector: "div[wenuPageBar]",
  imports: [Icon],
  templateUrl: "./page-bar.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PageBar {
  protected readonly store = inject(DesignStore);
  protected readonly pages = inject(PageCommands);
  protected readonly zoom = inject(BoardZoom);

  protected readonly isFirst = computed(() => this.store.pageIndex() === 0);
  protected readonly isLast = computed(() => this.store.pageIndex() >= this.store.pageCount() - 1);
  protected readonly percent = computed(() => Math.round(this.store.zoom() * 100));
}
