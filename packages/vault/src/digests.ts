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
    for (const run of longRunsIn(text)) {
      if (run.length === 64) this.whole.add(run);
      else this.longer.push(run);
    }
  }

  has(hash: string): boolean {
    return this.whole.has(hash) || this.longer.some((run) => run.includes(hash));
  }
}

/** Runs of at least 64 hexadecimal digits. Looking at every 64th character misses none, and a large text is read in no time. */
function* longRunsIn(text: string): Generator<string> {
  for (let at = 63; at < text.length; at += 64) {
    if (!isDigit(text, at)) continue;
    let start = at;
    while (isDigit(text, start - 1)) start -= 1;
    while (isDigit(text, at + 1)) at += 1;
    if (at - start >= 63) yield text.slice(start, at + 1);
  }
}

function isDigit(text: string, at: number): boolean {
  const code = text.charCodeAt(at);
  return (code >= 48 && code <= 57) || (code >= 97 && code <= 102);
}
