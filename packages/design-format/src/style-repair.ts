/*
 * Cleans damaged per-character styles directly in the document it is given and returns a report of
 * what changed. It walks the elements of the pages and, through their nested objects, those inside
 * groups; an element enters the report only if something was repaired.
 */
import type { DesignDocument } from "./document";
import { isRecord, typeOf } from "./records";

export interface StyleFillRepair {
  /** Counted from 1. */
  page: number;
  type: string;
  /** Fills that were no text and went. */
  removed: number;
  /** Character slots that held a list and were emptied. */
  arrays: number;
  /** A removed fill carried leftovers of a page framework. */
  zoneJs: boolean;
}

/** Repairs per-character styles that an older editor damaged; an element's own fill is never touched. */
export function repairCorruptStyleFills(doc: Pick<DesignDocument, "pages">): StyleFillRepair[] {
  const repairs: StyleFillRepair[] = [];
  const visit = (elements: unknown, page: number): void => {
    if (!Array.isArray(elements)) return;
    for (const element of elements) {
      if (!isRecord(element)) continue;
      // Lists are emptied before the search for fills, so a corrupt fill inside such a list isn't
      // counted as removed too.
      const arrays = emptyListSlots(element["styles"]);
      const { removed, zoneJs } = removeCorruptFills(element["styles"]);
      if (removed || arrays) {
        repairs.push({ page, type: typeOf(element), removed, arrays, zoneJs });
      }
      visit(element["objects"], page);
    }
  };
  // A page that is no record is skipped but still counted, so the reported numbers match the
  // places in the document.
  doc.pages.forEach((page: unknown, index) => visit(isRecord(page) && page["elements"], index + 1));
  return repairs;
}

function emptyListSlots(styles: unknown): number {
  if (typeof styles !== "object" || styles === null) return 0;
  let count = 0;
  for (const line of Object.values(styles)) {
    if (typeof line !== "object" || line === null) continue;
    for (const slot of Object.keys(line)) {
      if (!Array.isArray(line[slot])) continue;
      // The slot keeps its key and gets an empty record; only its content goes.
      line[slot] = {};
      count += 1;
    }
  }
  return count;
}

function removeCorruptFills(styles: unknown): { removed: number; zoneJs: boolean } {
  const result = { removed: 0, zoneJs: false };
  const visit = (node: unknown): void => {
    if (typeof node !== "object" || node === null) return;
    if (isRecord(node) && node["fill"] != null && typeof node["fill"] !== "string") {
      // Once one removed fill had leftovers, later ones can't reset the flag.
      result.zoneJs ||= hasZoneSource(node["fill"]);
      result.removed += 1;
      delete node["fill"];
      // The rest of this node isn't searched any further after its fill is gone.
      return;
    }
    for (const value of Object.values(node)) visit(value);
  };
  visit(styles);
  return result;
}

function hasZoneSource(fill: unknown): boolean {
  const source = isRecord(fill) ? fill["source"] : null;
  return isRecord(source) && Object.keys(source).some((key) => key.startsWith("__zone_symbol__"));
}
