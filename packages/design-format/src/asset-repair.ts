import { ASSET_KEYS, collectAssetRefs, isReference } from "./asset-refs";
import type { DesignDocument, DesignPage, ElementRecord } from "./document";
import { isRecord, typeOf, type JsonRecord } from "./records";

/** Keys that supply an element's pixels when its `src` is empty. */
export const SOURCE_ALTERNATIVES = ["videoSrc", "spriteSrc"] as const;

/** Keys without which an element can't draw. */
export const PRIMARY_KEYS = ["src", "source"] as const;

export interface RepairAction {
  /** Counted from 1; 0 for what belongs to no page. */
  page: number;
  /** The element's type, "background" or "music". */
  type: string;
  key: string;
  /** The whole element went, or only the key. */
  action: "dropped" | "cleared";
}

/** Removes references that are blank, and the elements that can't draw without them. */
export function repairEmptyAssetRefs(doc: Pick<DesignDocument, "pages">): RepairAction[] {
  const actions: RepairAction[] = [];
  doc.pages.forEach((page, index) => {
    filterElements(page, "elements", (element) => {
      const found = repairElement(element, index + 1);
      actions.push(...found);
      return !found.some((action) => action.action === "dropped");
    });
  });
  return actions;
}

/** Removes every element, background and soundtrack whose file is missing, then whatever else names such a file. */
export function dropMissingAssets(doc: DesignDocument, isMissing: (ref: string) => boolean): RepairAction[] {
  const actions: RepairAction[] = [];
  const isLost = (value: unknown): boolean => isReference(value) && isMissing(value);

  doc.pages.forEach((page: DesignPage, index) => {
    filterElements(page, "elements", (element) => {
      const key = ["src", ...SOURCE_ALTERNATIVES].find((name) => isLost(element[name]));
      if (key) actions.push({ page: index + 1, type: typeOf(element), key, action: "dropped" });
      return !key;
    });
    if (isRecord(page) && isLost(page.backgroundImage?.src)) {
      page.backgroundImage = null;
      actions.push({ page: index + 1, type: "background", key: "src", action: "dropped" });
    }
  });
  if (isLost(doc.music?.url)) {
    doc.music = null;
    actions.push({ page: 0, type: "music", key: "url", action: "dropped" });
  }
  for (const { owner, key, value } of collectAssetRefs(doc)) {
    if (!isLost(value)) continue;
    delete owner[key];
    actions.push({ page: 0, type: typeOf(owner), key, action: "cleared" });
  }
  return actions;
}

function repairElement(element: JsonRecord, page: number): RepairAction[] {
  const actions: RepairAction[] = [];
  const hasAlternative = SOURCE_ALTERNATIVES.some((key) => typeof element[key] === "string" && !isBlank(element[key]));
  for (const key of ASSET_KEYS.keys()) {
    if (!isBlank(element[key]) || (key === "src" && hasAlternative)) continue;
    const isPrimary = (PRIMARY_KEYS as readonly string[]).includes(key);
    if (!isPrimary) delete element[key];
    actions.push({ page, type: typeOf(element), key, action: isPrimary ? "dropped" : "cleared" });
  }
  return actions;
}

/** Keeps the elements that `keep` accepts, at every depth of groups; pages and items that aren't records stay. */
function filterElements(owner: unknown, key: "elements" | "objects", keep: (element: ElementRecord) => boolean): void {
  if (!isRecord(owner) || !Array.isArray(owner[key])) return;
  owner[key] = owner[key].filter((item: unknown) => {
    if (!isRecord(item)) return true;
    if (!keep(item)) return false;
    filterElements(item, "objects", keep);
    return true;
  });
}

function isBlank(value: unknown): boolean {
  return typeof value === "string" && value.trim() === "";
}
