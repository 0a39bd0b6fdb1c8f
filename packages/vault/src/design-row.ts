/** A design as the library lists, searches and reads it, with the database's own column names. */
export interface DesignRow {
  id: string;
  name: string;
  width: number | null;
  height: number | null;
  unit: string | null;
  dpi: number | null;
  page_count: number;
  /** "orvane" for a design from the shop, "local" for one made in the app. */
  origin_source: string | null;
  imported_at: string;
  cover_path: string | null;
  doc_bytes: number;
  asset_bytes: number;
  /** The found words of the artwork between "[" and "]"; only from a search. */
  snippet?: string;
}

export const DESIGN_COLUMNS = [
  "id",
  "name",
  "width",
  "height",
  "unit",
  "dpi",
  "page_count",
  "origin_source",
  "imported_at",
  "cover_path",
  "doc_bytes",
  "asset_bytes",
]
  .map((column) => `designs.${column}`)
  .join(", ");
