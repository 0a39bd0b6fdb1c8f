/*
 * Converts the untyped design record of a shop export into the typed document. The entry point
 * unwraps the export to one record, types its pages, and derives canvas size, print size, guides
 * and music from there. The pages come first because the canvas size may depend on them, and the
 * size comes before the guides because these are scaled to it. Small helpers at the end turn
 * unusable values into undefined or a default, whereas a page that is no record ends the
 * conversion with an error.
 */
import type { DesignDocument, DesignGrid, DesignMusic, DesignPage, ElementRecord, PrintSize, Size } from "./document";
import { isPrintUnit, PER_INCH } from "./print-size";
import { isRecord, type JsonRecord } from "./records";

/** The shop's file server, against which its relative soundtrack addresses are resolved. */
export const ORVANE_CDN = "https://files.orvane.example";

/** Which field of the shop's record gave the canvas its size. */
export type SizeSource = "canvas_width" | "backgroundImage" | "physical" | "elementBounds";

/**
 * Fonts are left out because nothing here fills them in, and sizeSource lets a caller tell a
 * stated size from a derived one.
 */
export type NormalisedDesign = Omit<DesignDocument, "fonts"> & { sizeSource: SizeSource };

/** Turns the design record of a shop export into a document; its pictures and fonts are still remote. */
export function normaliseOrvaneDesign(raw: unknown, fallbackName = "Untitled", fileServer = ORVANE_CDN): NormalisedDesign {
  const design = designRecord(raw);
  const pages = listOf(design["pages"]).map(toPage);
  const { source, ...size } = resolveCanvasSize(design, pages);
  const print = resolvePrintSize(design);
  const grid = design["grid"];
  const music = toMusic(design["music"], fileServer);
  return {
    name: textOf(design["name"]) ?? fallbackName,
    ...size,
    unit: "px",
    dpi: dpiOf(design),
    bleed: Boolean(design["bleed"]),
    bleed_value: Number(design["bleed_value"]) || 0,
    pages,
    ...(print && { print }),
    ...optional("type", textOf(design["type_design"])),
    ...(design["type"] === "video" && { video: true }),
    ...(hasGuides(grid) && { grid: gridToCanvas(design, size.width, size.height) }),
    ...(music && { music }),
    sizeSource: source,
  };
}

/**
 * The stated canvas wins, then the first usable page background, then the physical size in a print
 * unit. The extent of the elements comes last, as it can fall back to a fixed size.
 */
export function resolveCanvasSize(raw: JsonRecord, pages: readonly DesignPage[]): Size & { source: SizeSource } {
  const canvas = positiveSize(raw["canvas_width"], raw["canvas_height"]);
  if (canvas) return { ...rounded(canvas), source: "canvas_width" };

  for (const { backgroundImage } of pages) {
    const picture = positiveSize(backgroundImage?.width, backgroundImage?.height);
    // A page without a usable background is passed over, so a later page can still decide the
    // size.
    if (!picture) continue;
    const size = { width: picture.width * scaleOf(backgroundImage?.scaleX), height: picture.height * scaleOf(backgroundImage?.scaleY) };
    return { ...rounded(size), source: "backgroundImage" };
  }

  const physical = positiveSize(raw["width"], raw["height"]);
  const unit = raw["unit"];
  if (physical && isPrintUnit(unit)) {
    // Pixels for one unit: at 300 dpi, a unit that goes 25.4 times into an inch takes about 11.81
    // pixels, so a width of 210 becomes 2480.
    const perUnit = dpiOf(raw) / PER_INCH[unit];
    return { ...rounded({ width: physical.width * perUnit, height: physical.height * perUnit }), source: "physical" };
  }
  return { ...elementBounds(pages), source: "elementBounds" };
}

/** The printed size; a PDF design without a unit is measured in points. */
export function resolvePrintSize(raw: JsonRecord): PrintSize | undefined {
  const size = positiveSize(raw["width"], raw["height"]);
  if (!size) return undefined;
  const unit = raw["unit"];
  if (isPrintUnit(unit)) return { ...size, unit };
  // A unit that is given but isn't a print unit rules out a printed size, even for a PDF.
  if (unit || raw["format"] !== "pdf") return undefined;
  // Four decimals are kept, so 595 points become 8.2639 inches.
  const toInches = (points: number): number => Math.round((points / 72) * 10_000) / 10_000;
  return { width: toInches(size.width), height: toInches(size.height), unit: "in" };
}

/** The shop's guides, given in the design's own unit, in pixels of a canvas of this size. */
export function gridToCanvas(src: JsonRecord, width: number, height: number): DesignGrid {
  const grid = isRecord(src["grid"]) ? src["grid"] : {};
  const toPixels = (entries: unknown, canvasSide: number, ownSide: unknown): number[] => {
    // With a canvas 1000 wide and an own width of 200 the factor is 5, and a guide at 50 lands on
    // 250. Without a positive own side the positions stay as they are.
    const factor = Number(ownSide) > 0 ? canvasSide / Number(ownSide) : 1;
    // Only entries that are records are scaled; a bare number is merely rounded. Text that is no
    // number becomes NaN, and the filter drops it.
    return listOf(entries)
      .map((entry) => (isRecord(entry) ? Number(entry["value"]) * factor : Number(entry)))
      .filter(Number.isFinite)
      .map((position) => Math.round(position * 100) / 100);
  };
  return {
    v: toPixels(grid["v"], width, src["width"]),
    h: toPixels(grid["h"], height, src["height"]),
    unit: grid["unit"] == null ? "px" : String(grid["unit"]),
  };
}

export function musicUrl(music: unknown, fileServer = ORVANE_CDN): string | undefined {
  if (!isRecord(music)) return undefined;
  const full = textOf(music["url_full"])?.trim();
  if (full) return full;
  const url = textOf(music["url"])?.trim();
  if (!url) return undefined;
  // An address with a scheme or a leading double slash stays as it is. Others lose their leading
  // slashes first, so that exactly one separates them from the server.
  return /^([a-z]+:|\/\/)/i.test(url) ? url : `${fileServer}/${url.replace(/^\/+/, "")}`;
}

/** An export may hold the design itself, a list with it, or only the list of its pages. */
function designRecord(raw: unknown): JsonRecord {
  // Anything that is neither a list nor a record counts as an empty design, which ends up with no
  // pages and a canvas of 800 by 600.
  if (!Array.isArray(raw)) return isRecord(raw) ? raw : {};
  const first: unknown = raw[0];
  return isRecord(first) && first["pages"] ? first : { pages: raw };
}

function toPage(page: unknown, index: number): DesignPage {
  // One unreadable page stops the whole import instead of being skipped; the message counts pages
  // from 1.
  if (!isRecord(page)) throw new Error(`Page ${index + 1} of the design cannot be read.`);
  const time = Number(page["time"]);
  // The casts check nothing at run time: these fields pass through as the export holds them, and
  // only missing elements are replaced by an empty list.
  return {
    page_num: page["page_num"] as number,
    elements: (page["elements"] ?? []) as ElementRecord[],
    background: page["background"] as string | null,
    backgroundImage: page["backgroundImage"] as ElementRecord | null,
    ...optional("effect", textOf(page["effect"])),
    ...(time > 0 && { time }),
  };
}

function toMusic(music: unknown, fileServer: string): DesignMusic | undefined {
  const url = musicUrl(music, fileServer);
  // An address already implies a record; the second check is there to narrow the type for the
  // reads below.
  if (!url || !isRecord(music)) return undefined;
  return {
    url,
    ...optional("name", textOf(music["name"])),
    ...optional("mime_type", textOf(music["mime_type"]) ?? textOf(music["type"])),
    ...optional("total_time", positive(music["total_time"])),
    ...optional("start_time", positive(music["start_time"])),
  };
}

function elementBounds(pages: readonly DesignPage[]): Size {
  let right = 0;
  let bottom = 0;
  pages.forEach((page, index) => {
    for (const element of listOf(page.elements)) {
      if (!isRecord(element)) throw new Error(`An element on page ${index + 1} of the design cannot be read.`);
      // Scale applies to the side but not to the start: left 100, width 200 and scaleX 1.5 put the
      // edge at 400.
      const edge = (start: string, side: string, scale: string): number =>
        (Number(element[start]) || 0) + (Number(element[side]) || 0) * scaleOf(element[scale]);
      right = Math.max(right, edge("left", "width", "scaleX"));
      bottom = Math.max(bottom, edge("top", "height", "scaleY"));
    }
  });
  // Each side falls back on its own when nothing reaches beyond 0.
  return { width: Math.ceil(right) || 800, height: Math.ceil(bottom) || 600 };
}

function hasGuides(grid: unknown): boolean {
  return isRecord(grid) && (Array.isArray(grid["v"]) || Array.isArray(grid["h"]));
}

function dpiOf(raw: JsonRecord): number {
  return Number(raw["dpi"]) || 300;
}

/**
 * A missing, unreadable or zero scale counts as 1, so it can't shrink a size to nothing.
 */
function scaleOf(scale: unknown): number {
  return Number(scale) || 1;
}

function positive(value: unknown): number | undefined {
  return Number(value) > 0 ? Number(value) : undefined;
}

function positiveSize(width: unknown, height: unknown): Size | undefined {
  // Both sides must be above zero; with one missing the pair is rejected and the caller tries its
  // next source.
  return Number(width) > 0 && Number(height) > 0 ? { width: Number(width), height: Number(height) } : undefined;
}

function rounded(size: Size): Size {
  return { width: Math.round(size.width), height: Math.round(size.height) };
}

function textOf(value: unknown): string | undefined {
  // Empty text counts as missing, so that the fallbacks behind ?? take effect.
  return typeof value === "string" && value !== "" ? value : undefined;
}

function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}

/** The key with its value, or nothing at all. */
function optional<K extends string, V>(key: K, value: V | undefined): { [P in K]?: V } {
  return (value === undefined ? {} : { [key]: value }) as { [P in K]?: V };
}
