import type { FontListRow } from "@wenucraft/bridge";
import { isManagedFont } from "@wenucraft/design-format";
import { searchFor } from "../ui/search-for";

export interface FontMenuRow {
  family: string;
  name: string;
  /** Its face is there, so that it can be tried on. */
  loaded: boolean;
}

interface FontMenuGroup {
  title: string;
  rows: FontMenuRow[];
}

export interface FontSources {
  query: string;
  /** The open design's managed fonts, and the files of those it has. */
  design: readonly string[];
  designUrls: Readonly<Record<string, string>>;
  library: readonly FontListRow[];
  /** Every family that the editor may draw now. */
  available: readonly string[];
  name: (family: string) => string;
  isLoaded: (family: string) => boolean;
}

/** The fonts to choose from, each file listed once: the design's own come first. */
export function fontGroups({ query, design, designUrls, library, available, name, isLoaded }: FontSources): FontMenuGroup[] {
  const isFound = searchFor(query);
  const inDesign = new Set(design);
  const files = new Set(design.map((family) => designUrls[family]).filter(Boolean));
  const others = library.filter(({ family, url }) => {
    if (inDesign.has(family) || files.has(url)) return false;
    files.add(url);
    return true;
  });
  const inLibrary = new Set(library.map((font) => font.family));
  const system = available.filter((family) => !inLibrary.has(family) && !inDesign.has(family) && !isManagedFont(family));

  const group = (title: string, fonts: { family: string; name: string }[]): FontMenuGroup => ({
    title,
    rows: fonts
      .filter((font) => isFound(font.name))
      .sort((a, b) => a.name.localeCompare(b.name))
      .map((font) => ({ family: font.family, name: font.name, loaded: isLoaded(font.family) })),
  });
  return [
    group("In this design", design.map((family) => ({ family, name: name(family) }))),
    group("Library", others),
    group("System", system.map((family) => ({ family, name: family }))),
  ];
}
