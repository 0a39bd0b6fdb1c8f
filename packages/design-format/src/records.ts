export type JsonRecord = Record<string, unknown>;

export function isRecord(value: unknown): value is JsonRecord {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/**
 * Shows `take` every key of every record under `root`, depth first and in stored order.
 * Where it answers true the value is dealt with and not walked into. What stands in several places is shown once;
 * in what was parsed from a text nothing does, and the walk is faster without `seen`.
 */
export function walkRecords(root: unknown, take: (owner: JsonRecord, key: string, value: unknown) => boolean, seen: Set<object> | null = new Set()): void {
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
      if (!take(owner, key, value)) visit(value);
    }
  };
  visit(root);
}

/** The kind of an element, as reports name it. */
export function typeOf(element: JsonRecord): string {
  return typeof element["type"] === "string" && element["type"] !== "" ? element["type"] : "unknown";
}
