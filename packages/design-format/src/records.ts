export type JsonRecord = Record<string, unknown>;

export function isRecord(value: unknown): value is JsonRecord {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/**
 * Shows `see` every text under `root` with its record and its key there, depth first and in stored order. What stands in several places
 * is shown once; in what was parsed from a file nothing does, and the walk is faster without `seen`.
 */
export function walkTexts(root: unknown, see: (owner: JsonRecord, key: string, text: string) => void, seen: Set<object> | null = new Set()): void {
  const visit = (node: unknown): void => {
    if (typeof node !== "object" || node === null || seen?.has(node)) return;
    seen?.add(node);
    if (Array.isArray(node)) {
      for (const item of node) visit(item);
      return;
    }
    const owner = node as JsonRecord;
    // Twice as fast as a list of the keys: every opening of a design comes through here.
    for (const key in owner) {
      const value = owner[key];
      if (typeof value === "string") see(owner, key, value);
      else if (typeof value === "object") visit(value);
    }
  };
  visit(root);
}

/** The kind of an element, as reports name it. */
export function typeOf(element: JsonRecord): string {
  return typeof element["type"] === "string" && element["type"] !== "" ? element["type"] : "unknown";
}
