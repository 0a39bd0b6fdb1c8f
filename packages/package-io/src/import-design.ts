/*
 * Turns a design that points at web servers into a package that holds its files. It works on a
 * copy of the document: repair first, then download what the document refers to, rewrite the
 * references, and do the same for the fonts. A single `PackagedFiles` serves both downloads, so
 * that files, failures, counts and duplicates are gathered across them. Report, licence and
 * manifest are drawn from that shared state at the end, once both downloads are over. A file that
 * can't be fetched ends up in the report and doesn't stop the import.
 */
import {
  collectAssetRefs,
  collectFontIds,
  isRemote,
  remoteAssetUrls,
  repairCorruptStyleFills,
  repairEmptyAssetRefs,
  rewriteAssetRefs,
  WENU_FORMAT_VERSION,
  type DesignDocument,
  type ManagedFontId,
  type RepairAction,
  type StyleFillRepair,
} from "@wenucraft/design-format";
import type { DesignOrigin, DesignTerms, FontRight, PackageContents, PackageManifest } from "./package";
import { PackagedFiles, type FetchAsset } from "./packaged-files";

/** Web-font hosts whose files may be passed on. */
export const OPEN_FONT_HOSTS: readonly string[] = ["fonts.gstatic.com", "fonts.googleapis.com"];

export interface ImportDesignOptions {
  /** Stays as it is. */
  document: DesignDocument;
  /**
   * Where each font's file can be fetched. A font of the document without an entry here is
   * reported as missing, but not as a failure.
   */
  fontUrls?: Record<ManagedFontId, string>;
  fetchAsset: FetchAsset;
  origin?: DesignOrigin;
  license?: DesignTerms;
  /**
   * Without one, the id is made from the time of the import.
   */
  id?: string;
  /** Downloads at a time. */
  concurrency?: number;
  /** Called after each picture that arrived. */
  onProgress?: (done: number, total: number, url: string) => void;
}

export interface DesignImportReport {
  /** Distinct remote addresses in the document. */
  urls: number;
  /** Distinct files in the package. */
  fetched: number;
  /**
   * Downloads whose content the package already held: two addresses that serve the same bytes
   * count as 1 here and as one file in `fetched`.
   */
  deduped: number;
  bytes: number;
  refsRewritten: number;
  fontsPackaged: number;
  /**
   * First the fonts that had no address, then those whose download failed.
   */
  fontsMissing: ManagedFontId[];
  failures: { url: string; error: string }[];
  repaired: RepairAction[];
  styleFills: StyleFillRepair[];
  /**
   * False as soon as there is a failure or a remote address left in the document. A font without
   * an address doesn't count against it.
   */
  selfContained: boolean;
}

/** Builds a package from a document whose files are still on web servers; what can't be had is reported. */
export async function importDesign(options: ImportDesignOptions): Promise<{ pkg: PackageContents; report: DesignImportReport }> {
  // The repairs, the rewriting and the new font table all change the document in place, so they
  // need a copy to leave the caller's alone.
  const document = structuredClone(options.document);
  const repaired = repairEmptyAssetRefs(document);
  const styleFills = repairCorruptStyleFills(document);
  const files = new PackagedFiles(options.fetchAsset, options.concurrency ?? 6);

  const urls = remoteAssetUrls(document);
  // Each address is its own key, so the result maps addresses to package references, which is what
  // the rewriting looks up. An address that failed is missing from it and stays in the document.
  const pictures = await files.download(new Map(urls.map((url) => [url, url])), "assets/images", options.onProgress);
  const refsRewritten = rewriteAssetRefs(document, pictures);

  const fontIds = collectFontIds(document);
  const fontUrls = fontUrlsOf(fontIds, options.fontUrls ?? {});
  const fonts = await files.download(fontUrls, "assets/fonts");
  // Replaces the old table outright: an entry whose font isn't used or didn't arrive would name a
  // file that the package lacks.
  document.fonts = Object.fromEntries(fonts);

  // Has to follow the rewriting and both downloads, since by then a reference that was resolved
  // names a file in `files.assets`.
  const failures = [...files.failures, ...unresolvable(document, files)];
  const report: DesignImportReport = {
    urls: urls.length,
    fetched: files.assets.size,
    deduped: files.deduped,
    bytes: files.bytes,
    refsRewritten,
    fontsPackaged: fonts.size,
    fontsMissing: [...fontIds.filter((id) => !fontUrls.has(id)), ...[...fontUrls.keys()].filter((id) => !fonts.has(id))],
    failures,
    repaired,
    styleFills,
    selfContained: failures.length === 0 && remoteAssetUrls(document).length === 0,
  };
  // The font rights come last, so they replace any that the given terms bring along. They cover
  // the fonts that were packed, and without given terms resale is "unspecified".
  const license: DesignTerms = {
    ...(options.license ?? { resale: "unspecified" }),
    fontRedistribution: Object.fromEntries([...fonts.keys()].map((id) => [id, fontRight(fontUrls.get(id)!)])),
  };
  return { pkg: { manifest: manifestFor(document, options), document, license, assets: files.assets, thumbnails: new Map() }, report };
}

/**
 * Leaves out fonts with no address or an empty one and keeps the order of `ids`, which later
 * decides the order in the package.
 */
function fontUrlsOf(ids: readonly ManagedFontId[], urls: Record<ManagedFontId, string>): Map<ManagedFontId, string> {
  return new Map(ids.flatMap((id) => (urls[id] ? [[id, urls[id]]] : [])));
}

/** References that name neither an address nor a file of the package. */
function unresolvable(document: DesignDocument, files: PackagedFiles): DesignImportReport["failures"] {
  // The sets report a value once, however many fields hold it, and not again if its download has
  // already failed.
  const failed = new Set(files.failures.map((failure) => failure.url));
  const values = new Set(collectAssetRefs(document).map((entry) => entry.value));
  return [...values]
    .filter((value) => !isRemote(value) && !files.assets.has(value) && !failed.has(value))
    .map((url) => ({ url, error: "relative reference; nothing to fetch" }));
}

function fontRight(url: string): FontRight {
  // `new URL` throws on text that is no address, hence the check before it. The host must match
  // exactly: a subdomain of a listed host gives "unknown".
  return URL.canParse(url) && OPEN_FONT_HOSTS.includes(new URL(url).hostname.toLowerCase()) ? "allowed" : "unknown";
}

function manifestFor(document: DesignDocument, options: ImportDesignOptions): PackageManifest {
  // One reading of the clock serves the id and both times, so they agree. In base 36, a clock at
  // 1,000,000 ms would give "wenu_lfls".
  const now = new Date();
  return {
    format: "wenu",
    formatVersion: WENU_FORMAT_VERSION,
    id: options.id ?? `wenu_${now.getTime().toString(36)}`,
    name: document.name,
    width: document.width,
    height: document.height,
    unit: document.unit,
    dpi: document.dpi,
    pageCount: document.pages.length,
    createdAt: now.toISOString(),
    modifiedAt: now.toISOString(),
    generator: `Wenucraft importer (format v${WENU_FORMAT_VERSION})`,
    origin: options.origin,
  };
}
