import type { PictureListRow } from "@wenucraft/bridge";
import { searchFor } from "../../ui/search-for";

export interface PictureKind {
  value: string;
  label: string;
  tip: string;
  holds: (row: PictureListRow, starred: boolean) => boolean;
}

export const PICTURE_KINDS: readonly PictureKind[] = [
  { value: "all", label: "All", tip: "Every picture in your library", holds: () => true },
  { value: "mine", label: "Mine", tip: "Pictures you added yourself", holds: ({ source }) => source === "upload" },
  { value: "design", label: "In designs", tip: "Artwork that came with a design", holds: ({ source }) => source !== "upload" },
  { value: "svg", label: "SVG", tip: "Shapes and clipart, which can be recoloured", holds: ({ ext }) => ext === "svg" },
  { value: "favourites", label: "★", tip: "Favourites", holds: (_row, starred) => starred },
];

export function picturesShown<Row extends PictureListRow>(rows: readonly Row[], kind: PictureKind, query: string, isStarred: (row: Row) => boolean): Row[] {
  const isFound = searchFor(query);
  return rows.filter((row) => kind.holds(row, isStarred(row)) && [row.name ?? "", ...row.designs].some(isFound));
}

export function nothingShown(all: readonly PictureListRow[], kind: PictureKind, query: string): string {
  if (all.length === 0) return "No pictures in the library yet.";
  if (query.trim()) return "Nothing matches.";
  return kind.value === "mine" ? "Nothing you uploaded yet. Add a picture to a design and it appears here." : "Nothing here.";
}

export function pictureLabel({ name, ext, bytes, designs }: PictureListRow): string {
  const use = designs.length ? `used in ${designs.join(", ")}` : "not used in any design";
  return [name, ext.toUpperCase(), `${Math.round(bytes / 1024)} KB`, use].filter(Boolean).join(" · ");
}
