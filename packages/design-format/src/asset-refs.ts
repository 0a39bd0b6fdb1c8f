import type { DesignDocument } from "./document";
import { isRecord, walkTexts, type JsonRecord } from "./records";

export type AssetKind = "image" | "shape" | "thumbnail" | "video" | "audio";

/** Keys whose texts name files. A map, since a document may hold keys such as "constructor". */
export const ASSET_KEYS: ReadonlyMap<string, AssetKind> = new Map<string, AssetKind>([
  ["src", "image"],
  ["source", "image"],
  ["zunReviewSrc", "image"],
  ["zunShapeSrc", "shape"],
  ["url_thumb", "thumbnail"],
  ["url_thumb_png", "thumbnail"],
  ["videoSrc", "video"],
  ["spriteSrc", "image"],
  ["blendImageUrl", "image"],
]);

/** One place that holds a reference: `owner[key]` is `value`. */
export interface AssetRefEntry {
  key: string;
  value: string;
  owner: JsonRecord;
  kind: AssetKind;
}

export function isRemote(value: string): boolean {
  return /^(https?:|file:)?\/\//i.test(value);
}

export function isInline(value: string): boolean {
  return /^data:/i.test(value);
}

/** Non-empty text that isn't the picture itself. */
export function isReference(value: unknown): value is string {
  return typeof value === "string" && value !== "" && !isInline(value);
}

/** Every place that names a file: in page order, the soundtrack last. */
export function collectAssetRefs(doc: Partial<DesignDocument>): AssetRefEntry[] {
  const entries: AssetRefEntry[] = [];
  walkTexts(doc.pages, (owner, key, value) => {
    const kind = ASSET_KEYS.get(key);
    if (kind && isReference(value)) entries.push({ key, value, owner, kind });
  });
  const music: unknown = doc.music;
  if (isRecord(music) && isReference(music["url"])) {
    entries.push({ key: "url", value: music["url"], owner: music, kind: "audio" });
  }
  return entries;
}

export function remoteAssetUrls(doc: Partial<DesignDocument>): string[] {
  return [...new Set(collectAssetRefs(doc).map((entry) => entry.value).filter(isRemote))];
}

/** Replaces references in place and answers how many changed. */
export function rewriteAssetRefs(doc: Partial<DesignDocument>, mapping: ReadonlyMap<string, string>): number {
  let count = 0;
  for (const { owner, key, value } of collectAssetRefs(doc)) {
    const replacement = mapping.get(value);
    if (!replacement || replacement === value) continue;
    owner[key] = replacement;
    count += 1;
  }
  return count;
}
