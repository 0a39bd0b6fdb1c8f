/*
 * Turns an exported design JSON into a package and a list of what could not be had. The export is
 * checked and normalised, its preview addresses are shortened, and the result goes to importDesign
 * along with the font addresses and the function that fetches assets. The report that comes back
 * decides the outcome: an error that can be retried, or the package with its missing files put
 * into words.
 */
import { readFile } from "node:fs/promises";
import { basename } from "node:path";
import { isRecord, normaliseOrvaneDesign, walkTexts, type DesignDocument } from "@wenucraft/design-format";
import { importDesign, writePackage, type DesignImportReport, type FetchAsset } from "@wenucraft/package-io";
import { download, NO_CONNECTION, TIMED_OUT } from "./download";

interface OrvaneExport {
  format?: string;
  design: Record<string, unknown> & { pages: unknown[] };
  fontUrls?: Record<string, string>;
}

/** Nothing could be downloaded: the same file may well import later. */
export class RetryableError extends Error {}

/** Turns a file that the shop exported into a package that needs no network, and tells what could not be had. */
export async function packageFromOrvaneExport(
  file: string,
  onProgress: (step: "Downloading pictures", done: number, total: number) => void,
  fetchAsset: FetchAsset = (url) => download(url),
): Promise<{ bytes: Buffer; missing: string[] }> {
  const { design, fontUrls } = await readExport(file);
  // "Shirt.orvane.json" and "Shirt.JSON" both give the name "Shirt". sizeSource is split off so
  // that it stays out of the packaged document.
  const { sizeSource: _, ...document } = normaliseOrvaneDesign(design, basename(file).replace(/(\.orvane)?\.json$/i, ""));
  // Changes the document in place, so it has to run before importDesign receives it.
  withoutPreviewQueries(document);

  const { pkg, report } = await importDesign({
    document,
    fontUrls: fontUrls ?? {},
    fetchAsset,
    origin: { source: "orvane", ...(design["_id"] ? { designId: String(design["_id"]) } : {}) },
    license: { resale: "unspecified" },
    onProgress: (done, total) => onProgress("Downloading pictures", done, total),
  });
  // A design without any addresses also has fetched 0, and passes. With 3 addresses, 0 fetched
  // throws, while 1 fetched still gives a package.
  if (report.urls > 0 && report.fetched === 0) throw nothingCame(report);
  return { bytes: writePackage(pkg), missing: missingFiles(report) };
}

async function readExport(file: string): Promise<OrvaneExport> {
  let parsed: unknown;
  try {
    parsed = JSON.parse(await readFile(file, "utf8"));
  } catch {
    throw new Error("not a orvane export (unreadable JSON)");
  }
  const design = isRecord(parsed) ? parsed["design"] : undefined;
  const format = isRecord(parsed) ? parsed["format"] : undefined;
  // An export without a format is accepted; only a different one is refused.
  if (!isRecord(design) || !Array.isArray(design["pages"]) || (format && format !== "orvane-design")) {
    throw new Error("not a orvane export: expected a file from orvane’s Templates → Export");
  }
  return parsed as OrvaneExport;
}

/** The shop draws a preview from what follows the "?"; without it the shape itself is answered. */
function withoutPreviewQueries(document: Pick<DesignDocument, "pages">): void {
  walkTexts(document.pages, (owner, key, value) => {
    // "/design/view-svg/7?w=200" becomes "/design/view-svg/7"; other texts keep their queries.
    if (value.includes("/design/view-svg/")) owner[key] = value.split("?")[0];
  });
}

function nothingCame({ failures }: DesignImportReport): RetryableError {
  // These must be the very texts that download rejects with. A single other reason, such as a 404,
  // selects the second sentence.
  const offline = failures.every(({ error }) => error === NO_CONNECTION || error === TIMED_OUT);
  return new RetryableError(offline
    ? "no internet connection — its pictures and fonts are downloaded while importing. Connect and choose Retry."
    : `none of its files could be downloaded (${failures[0]?.error ?? "unknown error"})`);
}

function missingFiles({ fontsMissing, failures }: DesignImportReport): string[] {
  // The set keeps one line where name and reason are the same.
  return [...new Set([
    ...fontsMissing.map((font) => `a font (${font})`),
    ...failures.map(({ url, error }) => `${shortName(url)} (${error})`),
  ])];
}

function shortName(address: string): string {
  try {
    // A path ending in "/My%20Cat.png" gives "My Cat.png"; one ending in a slash gives the whole
    // address.
    return decodeURIComponent(new URL(address).pathname.split("/").at(-1) ?? "") || address;
  } catch {
    return address;
  }
}
