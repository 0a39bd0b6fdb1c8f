import type { FontListRow } from "@wenucraft/bridge";
import { isManagedFont } from "@wenucraft/design-format";
import { searchFor } from "../../ui/search-for";

export const FONT_KINDS = [
  { key: "all", label: "All" },
  { key: "uploaded", label: "Uploaded" },
  { key: "favourites", label: "Favourites" },
  { key: "system", label: "System" },
] as const;
export type FontKind = (typeof FONT_KINDS)[number]["key"];

export interface FontPanelRow {
  family: string;
  name: string;
  from: "uploaded" | "design" | "system";
}

interface FontSources {
  library: readonly FontListRow[];
  /** Every family that the editor may draw now. */
  available: readonly string[];
  /** Ids of the open design's own fonts. */
  design: readonly string[];
  kind: FontKind;
  query: string;
  isFavourite: (family: string) => boolean;
}

/** The library's fonts and those that can be drawn without a file, by name. */
export function fontRows({ library, available, design, kind, query, isFavourite }: FontSources): FontPanelRow[] {
  const known = new Set([...library.map(({ family }) => family), ...design]);
  const rows: FontPanelRow[] = [
    ...library.map(({ family, name, source }): FontPanelRow => ({ family, name, from: source === "upload" ? "uploaded" : "design" })),
    ...available.filter((family) => !known.has(family) && !isManagedFont(family)).map((family): FontPanelRow => ({ family, name: family, from: "system" })),
  ];
  const isFound = searchFor(query);
  return rows
    .filter(({ family, from }) => kind === "all" || (kind === "favourites" ? isFavourite(family) : from === kind))
    .filter(({ name }) => isFound(name))
    .sort((a, b) => a.name.localeCompare(b.name));
}
