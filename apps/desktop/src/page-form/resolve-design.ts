import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { collectFontIds, walkRecords, type DesignDocument } from "@wenucraft/design-format";
import type { DesignTerms } from "@wenucraft/package-io";
import type { Vault } from "@wenucraft/vault";
import { assetUrl } from "./asset-url";

/**
 * A stored design as pages need it: stored files by their addresses, with the keys that only pages read.
 * Null when the library has no such design. `override` stands in for the stored document.
 */
export function resolveDesign(vault: Vault, id: string, override?: DesignDocument): PageDesign | null {
  const stored = vault.get(id);
  if (!stored) return null;
  // What `get` answers was read for this call: only a caller's own document has to be copied.
  const document = override ? structuredClone(override) : stored.document;
  const missing = resolveReferences(vault, document);
  if (missing.length > 0) console.warn(`design ${id}: ${missing.length} file(s) it uses are no longer in the library`);

  return Object.assign(document, {
    id,
    fontUrls: fontUrlsOf(vault, document),
    controlIconBase: "wenu://app/icons",
    origin: stored.manifest.origin?.source ?? null,
    ...(missing.length > 0 && { missingAssets: missing }),
    fontsNotForSharing: fontsNotForSharing(vault, id),
  });
}

/** Answers the references whose files are gone. */
function resolveReferences(vault: Vault, document: DesignDocument): string[] {
  const missing = new Set<string>();
  walkRecords(document.pages, (owner, key, value) => {
    if (typeof value !== "string") return false;
    if (!value.startsWith("assets/")) return true;
    const url = assetUrl(vault, value);
    if (url) owner[key] = url;
    else missing.add(value);
    return true;
  });
  const music = document.music;
  if (typeof music?.url === "string" && music.url.startsWith("assets/")) music.url = assetUrl(vault, music.url) ?? music.url;
  return [...missing];
}

/** The design's own fonts, then those that its text uses and that the library holds for another design. */
function fontUrlsOf(vault: Vault, document: DesignDocument): Record<string, string> {
  const urls: Record<string, string> = {};
  const add = (font: string, ref: string | null) => {
    const url = ref && assetUrl(vault, ref);
    if (url) urls[font] = url;
  };
  for (const [font, ref] of Object.entries(document.fonts ?? {})) add(font, ref);
  for (const font of collectFontIds(document)) {
    if (!(font in urls)) add(font, vault.findFontRef(font));
  }
  return urls;
}

function fontsNotForSharing(vault: Vault, id: string): string[] {
  const rights = termsOf(vault, id)?.fontRedistribution ?? {};
  return Object.keys(rights).filter((font) => rights[font] === "forbidden");
}

function termsOf(vault: Vault, id: string): DesignTerms | null {
  try {
    return JSON.parse(readFileSync(join(vault.root, "designs", id, "license.json"), "utf8")) as DesignTerms;
  } catch {
    return null; // most designs came without terms
  }
}
