import { DestroyRef, Injectable, InjectionToken, computed, inject, signal } from "@angular/core";
import type { DesignListRow, TagCount } from "@wenucraft/bridge";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { messageOf } from "../ui/message-of";

/** How many designs come at once, and how long typing rests before it is searched for. */
export interface ListingPace {
  page: number;
  typingMs: number;
}
/** Without it, as on the library's screen. */
export const LISTING_PACE = new InjectionToken<ListingPace>("LISTING_PACE");

/** An answer that comes sooner takes the old list's place without a word. */
const PATIENCE_MS = 150;

/**
 * The designs that a screen lists. One text, the chosen tag or else what was typed, decides the first page,
 * the count and every further page; answers to an older text are dropped.
 */
@Injectable()
export class DesignListing {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly pace = inject(LISTING_PACE, { optional: true }) ?? { page: 60, typingMs: 160 };
  private readonly rows = signal<DesignListRow[]>([]);
  private readonly listed = signal("");
  private readonly typed = signal("");
  private readonly tag = signal<string | null>(null);
  private readonly counted = signal(0);
  private readonly late = signal(true);
  private readonly growing = signal(false);
  private readonly failure = signal<string | null>(null);
  private readonly known = signal<TagCount[]>([]);

  readonly designs = this.rows.asReadonly();
  readonly query = this.typed.asReadonly();
  readonly activeTag = this.tag.asReadonly();
  readonly total = this.counted.asReadonly();
  /** The first page lets wait for itself. */
  readonly loading = this.late.asReadonly();
  readonly loadingMore = this.growing.asReadonly();
  readonly error = this.failure.asReadonly();
  readonly tags = this.known.asReadonly();
  readonly more = computed(() => this.rows().length < this.counted());
  readonly text = computed(() => this.tag() ?? this.typed());
  /** The text that found nothing; none in a library without designs. */
  readonly unmatched = computed(() => this.text() || this.listed());

  private turn = 0;
  private searching?: ReturnType<typeof setTimeout>;
  private waiting?: ReturnType<typeof setTimeout>;

  constructor() {
    const detach = this.platform.onCoverDrawn?.((drawn) => this.rows.update((rows) => rows.map((row) => (row.id === drawn.id ? { ...row, ...drawn } : row))));
    inject(DestroyRef).onDestroy(() => {
      detach?.();
      clearTimeout(this.searching);
      clearTimeout(this.waiting);
    });
  }

  /** Typing searches the whole library: it ends a tag's filter. */
  search(text: string): void {
    this.typed.set(text);
    this.tag.set(null);
    clearTimeout(this.searching);
    this.searching = setTimeout(() => void this.load(), this.pace.typingMs);
  }

  async filterTag(tag: string | null): Promise<void> {
    this.tag.set(tag);
    await this.load();
  }

  /** After designs came, went or changed. */
  async refresh(): Promise<void> {
    await Promise.all([this.load(), this.loadTags()]);
    const tag = this.tag();
    if (tag !== null && !this.known().some((other) => other.tag === tag)) await this.filterTag(null);
  }

  async showMore(): Promise<void> {
    if (this.growing()) return;
    this.growing.set(true);
    const { turn } = this;
    try {
      const next = await this.platform.listDesigns(this.listed(), { limit: this.pace.page, offset: this.rows().length });
      if (turn !== this.turn) return;
      const shown = new Set(this.rows().map(({ id }) => id));
      this.rows.update((rows) => [...rows, ...next.filter(({ id }) => !shown.has(id))]);
    } catch (error) {
      if (turn === this.turn) this.failure.set(messageOf(error));
    } finally {
      this.growing.set(false);
    }
  }

  private async load(): Promise<void> {
    clearTimeout(this.searching);
    clearTimeout(this.waiting);
    const turn = ++this.turn;
    const text = this.text();
    this.waiting = setTimeout(() => this.late.set(true), PATIENCE_MS);
    try {
      const [rows, total] = await Promise.all([this.platform.listDesigns(text, { limit: this.pace.page }), this.platform.countDesigns?.(text)]);
      if (turn !== this.turn) return;
      this.listed.set(text);
      this.rows.set(rows);
      this.counted.set(total ?? rows.length);
      this.failure.set(null);
    } catch (error) {
      if (turn === this.turn) this.failure.set(messageOf(error));
    } finally {
      if (turn === this.turn) {
        clearTimeout(this.waiting);
        this.late.set(false);
      }
    }
  }

  /** Tags that can't be read leave the row as it is. */
  private async loadTags(): Promise<void> {
    const tags = await this.platform.allTags?.().catch(() => null);
    if (tags) this.known.set(tags);
  }
}
