import type { PageDesign } from "@wenucraft/bridge";
import type { DesignDocument, JsonRecord } from "@wenucraft/design-format";
import type { Vault } from "@wenucraft/vault";

/** What only pages know of a design. `sizeSource` comes from older ones. */
const PAGE_ONLY: Record<Exclude<keyof PageDesign, keyof DesignDocument> | "sizeSource", true> = {
  id: true,
  fontUrls: true,
  controlIconBase: true,
  sizeSource: true,
  origin: true,
  fontsNotForSharing: true,
  missingAssets: true,
};
const STORED_FILE = /^wenu:\/\/.*([0-9a-f]{64})\.[A-Za-z0-9]+$/;

/** The form in which a page's design is stored: the way back needs only the hashes in the addresses. */
export function derefDesign(vault: Vault, document: DesignDocument): DesignDocument {
  const toRef = (text: string) => {
    const hash = text.startsWith("wenu://") ? STORED_FILE.exec(text)?.[1] : undefined;
    return hash === undefined ? text : vault.packageRefFor(hash) ?? vault.refOfDeleted(hash) ?? text;
  };
  const stored = Object.fromEntries(Object.entries(document).filter(([key]) => !Object.hasOwn(PAGE_ONLY, key)));
  stored["pages"] = mapped(document.pages, toRef);
  const { music } = document;
  if (typeof music?.url === "string") stored["music"] = { ...music, url: toRef(music.url) };
  return stored as unknown as DesignDocument;
}

/** Refuses a stored form that still names addresses of this app: no other copy of it could open the design. */
export function requirePortable(document: DesignDocument): void {
  const count = JSON.stringify(document).split("wenu://").length - 1;
  if (count > 0) throw new Error(`${count} unresolved shell URL(s) — refusing to save a non-portable document`);
}

/** The same with every text that stands under a record's key mapped. What holds none that changes isn't copied: most of a page doesn't. */
function mapped(value: unknown, map: (text: string) => string): unknown {
  if (typeof value !== "object" || value === null) return value;
  if (Array.isArray(value)) {
    const items = value.map((item) => mapped(item, map));
    return items.every((item, index) => item === value[index]) ? value : items;
  }
  let copy: JsonRecord | null = null;
  for (const key in value) {
    const member = (value as JsonRecord)[key];
    const changed = typeof member === "string" ? map(member) : mapped(member, map);
    if (changed !== member) (copy ??= { ...value })[key] = changed;
  }
  return copy ?? value;
}
