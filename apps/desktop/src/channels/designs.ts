import type { DesignListRow } from "@wenucraft/bridge";
import { type DesignDocument, isPrintUnit, MAX_PICTURE_SIDE, type PrintSize } from "@wenucraft/design-format";
import type { DesignRow } from "@wenucraft/vault";
import type { App } from "../app";
import { coverAddress } from "../exports/covers/cover-address";
import { ask } from "../dialogs/ask";
import { derefDesign, requirePortable } from "../page-form/deref-design";
import { resolveDesign } from "../page-form/resolve-design";
import { unsavedWorkOf } from "../recovery/recovery-files";
import { refreshCover } from "../refresh-cover";
import { asNumber, asRecord, asText, type Handlers } from "./handlers";

export const designChannels = (app: App) => ({
  "vault:list": (query, options) => {
    const { limit, offset } = asRecord(options);
    const from = Math.trunc(Math.max(0, asNumber(offset, 0)));
    const most = Math.trunc(Math.min(500, Math.max(1, asNumber(limit, 60))));
    const words = asText(query);
    const rows = words ? app.vault.search(words, most, from) : app.vault.list({ limit: most, offset: from });
    return rows.map((row) => listRow(app, row));
  },

  "vault:count": (query) => app.vault.count(asText(query)),
  "vault:tags": () => app.vault.allTags(),
  "vault:stats": () => app.vault.stats(),

  "vault:open": (id) => {
    const design = resolveDesign(app.vault, asText(id));
    if (!design) throw new Error(`design ${asText(id)} not found`);
    app.cameIn.opens(asText(id));
    app.cameIn.shows(asText(id), design);
    return design;
  },

  "vault:save": (id, document) => {
    const stored = derefDesign(app.vault, document as DesignDocument);
    requirePortable(stored);
    const kept = app.cameIn.keepBeside(asText(id));
    if (kept) refreshCover(app, kept);
    const report = app.vault.updateDocument(asText(id), stored);
    app.cameIn.clearUnsavedWork(asText(id));
    app.cameIn.shows(asText(id), document as DesignDocument);
    refreshCover(app, asText(id));
    return report;
  },

  "design:create": (options) => {
    const { name, width, height, unit, dpi, print, video } = asRecord(options);
    if (!(Number(width) > 0) || !(Number(height) > 0)) throw new Error("A width and height are required.");
    if (Number(width) > MAX_PICTURE_SIDE || Number(height) > MAX_PICTURE_SIDE) throw new Error("Maximum canvas is 20000 × 20000 pixels.");
    const { id } = app.vault.createDesign({
      name: asText(name),
      width: Number(width),
      height: Number(height),
      unit: asText(unit) || "px",
      dpi: asNumber(dpi, 300),
      print: printSize(print),
      video: video === true,
    });
    return { id };
  },

  "design:rename": (id, name) => app.vault.rename(asText(id), asText(name), unsavedWorkOf(app.vault)),

  "design:duplicate": (id) => {
    const copy = app.vault.duplicate(asText(id));
    if (copy === null) throw new Error("design not found");
    refreshCover(app, copy);
    return { id: copy };
  },

  "design:delete": async (id) => {
    const design = app.vault.row(asText(id));
    if (!design) throw new Error("design not found");
    const answer = await ask(app, {
      kind: "warning",
      title: "Delete design",
      message: `Delete “${design.name}”?`,
      detail: "This cannot be undone. Images and fonts shared with other designs are kept.",
      buttons: ["Cancel", "Delete"],
      defaultButton: 0,
      cancelButton: 0,
    });
    return answer === 1 ? app.vault.remove(asText(id)) : { removed: false };
  },

  "design:tags": (id, tags) => (Array.isArray(tags) ? app.vault.setTags(asText(id), tags.map(asText)) : app.vault.tagsOf(asText(id))),
}) satisfies Partial<Handlers>;

function listRow({ vault }: App, row: DesignRow): DesignListRow {
  return {
    id: row.id,
    name: row.name,
    width: row.width ?? 0,
    height: row.height ?? 0,
    pageCount: row.page_count,
    origin: row.origin_source,
    importedAt: row.imported_at,
    // Without a found word it would be names of files and layers.
    snippet: row.snippet?.includes("[") ? row.snippet : null,
    cover: coverAddress(vault, row),
  };
}

function printSize(value: unknown): PrintSize | undefined {
  const { width, height, unit } = asRecord(value);
  return (isPrintUnit(unit) || unit === "px") && Number(width) > 0 && Number(height) > 0 ? { width: Number(width), height: Number(height), unit } : undefined;
}
