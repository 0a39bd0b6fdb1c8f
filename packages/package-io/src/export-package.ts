import type { AssetRef, ManagedFontId } from "@wenucraft/design-format";
import { findMissingAssets } from "./missing-assets";
import type { DesignTerms, FontRight, PackageContents } from "./package";
import { writePackage } from "./write-package";

export interface ExportPackageOptions {
  /** Fonts that must not travel; the text keeps naming them. */
  omitFonts?: readonly ManagedFontId[];
  fontRights?: Record<ManagedFontId, FontRight>;
  /** Refuse when a font that stays in is "forbidden". */
  strict?: boolean;
  author?: string;
  resale?: string;
  notes?: string;
  thumbnails?: Map<string, Uint8Array>;
}

export interface PackagingReport {
  bytes: number;
  assets: number;
  fonts: number;
  /** Fonts that travel although nothing says they may. */
  fontWarnings: { font: ManagedFontId; right: FontRight }[];
  fontsOmitted: ManagedFontId[];
  missing: AssetRef[];
  selfContained: boolean;
}

/** A strict export that its fonts' terms forbid. */
export class ExportBlockedError extends Error {
  override name = "ExportBlockedError";
}

/** Turns a stored design into the bytes of a package for sharing. */
export function exportPackage(pkg: PackageContents, options: ExportPackageOptions = {}): { bytes: Buffer; report: PackagingReport } {
  const { kept, omitted, assets } = splitFonts(pkg, new Set(options.omitFonts));
  const given = new Map(Object.entries(options.fontRights ?? {}));
  const rights = [...kept.keys()].map((font) => ({ font, right: given.get(font) ?? ("unknown" as const) }));

  const forbidden = rights.filter(({ right }) => right === "forbidden").map(({ font }) => font);
  if (options.strict && forbidden.length > 0) {
    throw new ExportBlockedError(`${forbidden.length} font(s) are marked non-redistributable: ${forbidden.join(", ")}`);
  }

  const license: DesignTerms = {
    ...pkg.license,
    author: options.author ?? pkg.license?.author,
    resale: options.resale ?? pkg.license?.resale ?? "unspecified",
    notes: options.notes ?? pkg.license?.notes,
    fontRedistribution: Object.fromEntries([...rights.map(({ font, right }) => [font, right]), ...omitted.map((font) => [font, "forbidden"])]),
  };
  const shared: PackageContents = {
    manifest: { ...pkg.manifest, modifiedAt: new Date().toISOString(), generator: "Wenucraft export" },
    document: omitted.length > 0 ? { ...pkg.document, fonts: Object.fromEntries(kept) } : pkg.document,
    license,
    assets,
    thumbnails: options.thumbnails ?? pkg.thumbnails,
  };
  const missing = findMissingAssets(shared);
  const bytes = writePackage(shared);
  return {
    bytes,
    report: {
      bytes: bytes.length,
      assets: assets.size,
      fonts: kept.size,
      fontWarnings: rights.filter(({ right }) => right !== "allowed"),
      fontsOmitted: omitted,
      missing,
      selfContained: missing.length === 0,
    },
  };
}

/** Takes fonts out of the map, and their files too unless a font that stays uses the same. */
function splitFonts({ document, assets }: PackageContents, omit: ReadonlySet<ManagedFontId>): { kept: Map<ManagedFontId, AssetRef>; omitted: ManagedFontId[]; assets: Map<AssetRef, Uint8Array> } {
  const fonts = Object.entries(document.fonts ?? {});
  const kept = new Map(fonts.filter(([id]) => !omit.has(id)));
  const omitted = fonts.filter(([id]) => omit.has(id));
  const stay = new Set([...kept.values()].map(fileOf));
  const leave = new Set(omitted.map(([, ref]) => fileOf(ref)).filter((file) => !stay.has(file)));
  return {
    kept,
    omitted: omitted.map(([id]) => id),
    assets: new Map([...assets].filter(([ref]) => !leave.has(fileOf(ref)))),
  };
}

/** The digest in a reference: the same file may stand under another folder or extension. */
function fileOf(ref: AssetRef): string {
  return ref.split("/").at(-1)!.split(".")[0]!;
}
