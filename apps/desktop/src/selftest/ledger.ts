/** Which steps of the run changed the number of objects on the canvas: it names the step that left one behind. */
export class Ledger {
  private entries: { where: string; before: number; after: number }[] = [];
  private last: number | null = null;

  /** Null while no canvas is showing: the last known count stays. */
  read(where: string, count: number | null): void {
    if (count === null) return;
    if (this.last !== null && this.last !== count) {
      this.entries.push({ where, before: this.last, after: count });
      if (this.entries.length > 60) this.entries.shift();
    }
    this.last = count;
  }

  /** Every change, when any of them ended at another count than `count`. */
  movedSince(count: number): string {
    return this.entries.some(({ after }) => after !== count) ? this.trail() : "nothing recorded";
  }

  trail(): string {
    return this.entries.map(({ where, before, after }) => `${where} ${before}→${after}`).join(", ") || "nothing recorded";
  }

  clear(): void {
    this.entries = [];
  }
}
