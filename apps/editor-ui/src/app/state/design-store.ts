import { Injectable, computed, signal } from "@angular/core";
import type { PageDesign } from "@wenucraft/bridge";
import { isVideoDesign, type DesignGrid, type DesignMusic, type DesignPage, type ElementRecord } from "@wenucraft/design-format";

/** What the canvas knows of a page; its number, effect and time are the document's. */
export interface SerialisedPage {
  elements: ElementRecord[];
  background: string | null;
  backgroundImage: ElementRecord | null;
}

interface OpenDesign {
  document: PageDesign;
  /** One key for each page, in their order. */
  keys: number[];
  index: number;
}

const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);
const renumbered = (pages: DesignPage[]) => pages.map((page, index) => ({ ...page, page_num: index + 1 }));

/**
 * The open design. Every change makes new records: one that was handed out never changes.
 * While a page is edited the canvas is the truth for it; `replaceCurrentPage` brings it back here.
 */
@Injectable({ providedIn: "root" })
export class DesignStore {
  private readonly opened = signal<OpenDesign | null>(null);
  private readonly zoomed = signal(1);
  private readonly edits = signal(0);
  private lastKey = 0;

  readonly document = computed(() => this.opened()?.document ?? null);
  readonly pageIndex = computed(() => this.opened()?.index ?? 0);
  readonly zoom = this.zoomed.asReadonly();
  readonly pageCount = computed(() => this.document()?.pages.length ?? 0);
  readonly page = computed(() => this.document()?.pages[this.pageIndex()] ?? null);
  readonly title = computed(() => this.document()?.name || "No design open");
  readonly isVideo = computed(() => isVideoDesign(this.document()));
  /** How often the design was changed here, which is unsaved work. What is on the canvas counts there, and a name is stored at once. */
  readonly changeCount = this.edits.asReadonly();

  /**
   * Tells the open page from every other, wherever it stands: a page keeps its key while it moves and changes,
   * and no key is used twice, not even when the same design is opened again. Null when no page is open.
   */
  readonly pageKey = computed(() => this.opened()?.keys[this.pageIndex()] ?? null);

  open(document: PageDesign): void {
    this.opened.set({ document, keys: document.pages.map(() => this.newKey()), index: 0 });
  }

  close(): void {
    this.opened.set(null);
  }

  goToPage(index: number): void {
    const open = this.opened();
    if (!open?.keys.length) return;
    this.opened.set({ ...open, index: clamp(index, 0, open.keys.length - 1) });
  }

  setZoom(zoom: number): void {
    this.zoomed.set(clamp(zoom, 0.05, 8));
  }

  replaceCurrentPage(page: SerialisedPage): void {
    this.changePage(this.pageIndex(), (old) => ({ ...old, ...page }), false);
  }

  /** A blank page after the open one. */
  addPage(): void {
    const blank: DesignPage = { page_num: 0, elements: [], background: null, ...(this.isVideo() && { effect: "effect1" }) };
    this.insertPage(this.pageIndex() + 1, blank);
  }

  duplicatePage(index = this.pageIndex()): void {
    const page = this.document()?.pages[index];
    if (page) this.insertPage(index + 1, structuredClone(page));
  }

  /** False for the last page that is left: a design is never without one. */
  deletePage(index = this.pageIndex()): boolean {
    const open = this.opened();
    if (!open || open.keys.length <= 1 || !open.document.pages[index]) return false;
    const pages = open.document.pages.toSpliced(index, 1);
    this.rearrange(open, pages, open.keys.toSpliced(index, 1), Math.min(index, pages.length - 1));
    return true;
  }

  movePage(from: number, to: number): boolean {
    const open = this.opened();
    const page = open?.document.pages[from];
    if (!open || !page || from === to || !open.document.pages[to]) return false;
    const pages = open.document.pages.toSpliced(from, 1).toSpliced(to, 0, page);
    const keys = open.keys.toSpliced(from, 1).toSpliced(to, 0, open.keys[from]);
    this.rearrange(open, pages, keys, to);
    return true;
  }

  /** An effect of null takes the page's effect away; what the patch leaves out stays. */
  setPageMotion(patch: { effect?: string | null; time?: number }, index = this.pageIndex()): void {
    this.changePage(index, (old) => {
      const page = { ...old };
      if (patch.effect) page.effect = patch.effect;
      else if (patch.effect !== undefined) delete page.effect;
      if (patch.time !== undefined) page.time = clamp(Math.round(patch.time), 1, 60);
      return page;
    });
  }

  /** Guide lines, in canvas pixels. */
  setGrid(grid: Pick<DesignGrid, "v" | "h">): void {
    const clean = (values: number[]) => [...new Set(values.map((value) => Math.round(value * 100) / 100))].sort((a, b) => a - b);
    this.changeDocument((document) => ({ ...document, grid: { unit: "px", v: clean(grid.v), h: clean(grid.h) } }));
  }

  rename(name: string): void {
    this.changeDocument((document) => ({ ...document, name }), false);
  }

  setMusic(music: DesignMusic | null): void {
    this.changeDocument(({ music: _old, ...document }) => (music ? { ...document, music } : document));
  }

  private changeDocument(change: (document: PageDesign) => PageDesign, counts = true): void {
    const open = this.opened();
    if (open) this.put({ ...open, document: change(open.document) }, counts);
  }

  private changePage(index: number, change: (page: DesignPage) => DesignPage, counts = true): void {
    const page = this.document()?.pages[index];
    if (page) this.changeDocument((document) => ({ ...document, pages: document.pages.with(index, change(page)) }), counts);
  }

  private insertPage(index: number, page: DesignPage): void {
    const open = this.opened();
    if (!open) return;
    this.rearrange(open, open.document.pages.toSpliced(index, 0, page), open.keys.toSpliced(index, 0, this.newKey()), index);
  }

  private rearrange(open: OpenDesign, pages: DesignPage[], keys: number[], index: number): void {
    this.put({ document: { ...open.document, pages: renumbered(pages) }, keys, index });
  }

  private put(design: OpenDesign, counts = true): void {
    this.opened.set(design);
    if (counts) this.edits.update((count) => count + 1);
  }

  private newKey(): number {
    return ++this.lastKey;
  }
}
