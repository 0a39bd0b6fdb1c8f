import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { isManagedFont, parseFontStack, walkTexts, type DesignDocument, type JsonRecord } from "@wenucraft/design-format";
import type { DesignTerms } from "@wenucraft/package-io";
import type { Vault } from "@wenucraft/vault";
import { assetUrl, assetUrls } from "./asset-url";

/**
 * A stored design as pages need it: stored files by their addresses, with the keys that only pages read.
 * Null when the library has no such design. `override` stands in for the stored document.
 */
export const resolveDesign = (vault: Vault, id: string, override?: DesignDocument): PageDesign | null =>
  vault.reading(() => resolve(vault, id, override));

function resolve(vault: Vault, id: string, override?: DesignDocument): PageDesign | null {
  const row = vault.row(id);
  if (!row) return null;
  // What the vault answers was read for this call: only a caller's own document has to be copied.
  const document = override ? structuredClone(override) : vault.readDocument(row);
  const { missing, fonts } = resolvePages(vault, document);
  const { music } = document;
  if (typeof music?.url === "string" && music.url.startsWith("assets/")) {
    const url = assetUrl(vault, music.url);
    if (url) music.url = url;
    else if (!missing.includes(music.url)) missing.push(music.url);
  }
  if (missing.length > 0) console.warn(`design ${id}: ${missing.length} file(s) it uses are no longer in the library`);

  return Object.assign(document, {
    id,
    fontUrls: fontUrlsOf(vault, document.fonts ?? {}, fonts),
    controlIconBase: "wenu://app/icons",
    origin: row.origin_source,
    ...(missing.length > 0 && { missingAssets: missing }),
    fontsNotForSharing: fontsNotForSharing(vault, id),
  });
}

/** Answers the references whose files are gone, and the fonts that the texts name: a large design is walked only once. */
function resolvePages(vault: Vault, document: DesignDocument): { missing: string[]; fonts: string[] } {
  const families = new Set<string>();
  const places: { owner: JsonRecord; key: string; ref: string }[] = [];
  walkTexts(document.pages, (owner, key, value) => {
    if (key === "fontFamily") families.add(value);
    if (value.startsWith("assets/")) places.push({ owner, key, ref: value });
  }, null);
  const urls = assetUrls(vault, places.map(({ ref }) => ref));
  for (const { owner, key, ref } of places) owner[key] = urls.get(ref) ?? ref;
  const missing = [...urls.keys()].filter((ref) => urls.get(ref) === null);
  return { missing, fonts: [...families].flatMap(parseFontStack).filter(isManagedFont) };
}

/** The design's own fonts, then those that its texts use and that the library holds for another design. */
function fontUrlsOf(vault: Vault, own: Record<string, string>, used: string[]): Record<string, string> {
  const urls: Record<string, string> = {};
  const add = (font: string, ref: string | null) => {
    const url = ref && assetUrl(vault, ref);
    if (url) urls[font] = url;
  };
  for (const [font, ref] of Object.entries(own)) add(font, ref);
  for (const font of used) {
    if (!(font in urls)) add(font, vault.findFontRef(font));
  }
  return urls;
}

function fontsNotForSharing(vault: Vault, id: string): string[] {
  const rights = termsOf(vault, id)?.fontRedistribution ?? {};
  return Object.keys(rights).filter((font) => rights[font] === "forbidden");
}

function termsOf(vault: Vault, id: string): DesignTerms | null {
  const file = join(vault.root, "designs", id, "license.json");
  // Most designs came without terms.
  if (!existsSync(file)) return null;
  try {
    return JSON.parse(readFileSync(file, "utf8")) as DesignTerms;
  } catch {
    return null;
  }
}
