/** The digest and the extension at the end of a reference, a stored path or an address of the library. */
export const HASH_RE = /([0-9a-f]{64})\.([A-Za-z0-9]+)$/;

export function digestAtEnd(ref: unknown): string | null {
  return (typeof ref === "string" && HASH_RE.exec(ref)?.[1]) || null;
}

/** The digests that stand anywhere in a text, which is read once however many files are asked for. */
export class DigestsIn {
  /** Those that stand on their own, as in references. */
  readonly whole = new Set<string>();
  private readonly longer: string[] = [];

  constructor(text: string) {
    for (const [run] of text.matchAll(/[0-9a-f]{64,}/g)) {
      if (run.length === 64) this.whole.add(run);
      else this.longer.push(run);
    }
  }

  has(hash: string): boolean {
    return this.whole.has(hash) || this.longer.some((run) => run.includes(hash));
  }
}
