import { readFile, writeFile } from "node:fs/promises";
import { basename } from "node:path";
import type { ImportedDesign, ImportResult } from "@wenucraft/bridge";
import { exportPackage, readPackage } from "@wenucraft/package-io";
import { type App, sendToPage } from "../app";
import { fileNameFrom } from "../dialogs/file-names";
import { askWhatToOpen } from "../dialogs/open-dialog";
import { askWhereToSave } from "../dialogs/save-dialog";
import { hangingDrawings } from "../files/drawing-trial";
import { replaceFile } from "../files/replace-file";
import { readProfile } from "../profile";
import { unsavedWorkOf } from "../recovery/recovery-files";
import { drawCovers } from "../refresh-cover";
import { packageFromOrvaneExport, RetryableError } from "../shop-import/shop-package";
import { asRecord, asText, type Handlers } from "./handlers";
import { inWords } from "./in-words";

const SHOP_NOTES = "Bought on orvane, for the buyer's own celebration. Not for resale, for products sold, or for passing on the fonts. Some designs use characters or brands owned by other people; orvane cannot grant rights it does not own.";

/** Whole designs in and out of the library. */
export const packageChannels = (app: App) => ({
  "design:import": async (paths, options) => {
    const files = await importFiles(app, paths);
    if (!files) return null;
    const { replaceId } = asRecord(options);
    const replaces = files.length === 1 && typeof replaceId === "string" && app.vault.hasDesign(replaceId) ? replaceId : undefined;

    const results: ImportResult[] = [];
    for (const [index, path] of files.entries()) {
      results.push(await importFile(app, { path, index, count: files.length, replaces }));
    }
    sendToPage(app, "import:progress", null);

    const imported = results.filter((result): result is ImportedDesign => result.ok);
    const covered = await drewCovers(app, imported.flatMap(({ id, kept }) => (kept ? [id, kept.id] : [id])));
    for (const result of imported) result.covered = covered;
    return results;
  },

  "design:export": async (id) => {
    const pkg = app.vault.readPackageFor(asText(id));
    if (!pkg) throw new Error("design not found");
    const target = app.seams.forcedExportPath ?? await askWhereToSave(app, {
      title: "Export design",
      name: fileNameFrom((pkg.manifest.name || "design").replace(/[^\p{L}\p{M}\p{N}_.-]+/gu, "_"), 60, "design"),
      extension: "wenu",
      label: "Wenucraft package",
    });
    if (!target) return null;

    const omitted = app.vault.protectedFonts(pkg.document);
    const fromShop = pkg.manifest.origin?.source === "orvane";
    const { bytes, report } = exportPackage(pkg, {
      author: readProfile(app.vault.root)?.displayName,
      resale: pkg.license?.resale ?? (fromShop ? "forbidden" : "unspecified"),
      notes: pkg.license?.notes ?? (fromShop ? SHOP_NOTES : undefined),
      omitFonts: omitted.map(({ family }) => family),
    });
    await replaceFile(target, (unfinished) => writeFile(unfinished, bytes));
    return { path: target, ...report, fontsOmittedNames: omitted.map(({ name }) => name) };
  },
}) satisfies Partial<Handlers>;

async function importFiles(app: App, paths: unknown): Promise<string[] | null> {
  const given = Array.isArray(paths) ? paths.filter((path): path is string => typeof path === "string" && path !== "") : [];
  if (given.length > 0) return given;
  const chosen = app.seams.forcedImportPaths ?? await askWhatToOpen(app, {
    title: "Import designs",
    button: "Import",
    multiple: true,
    filters: [{ name: "Designs", extensions: ["wenu", "json"] }],
  });
  return chosen?.length ? chosen : null;
}

/** A file that can't be imported is reported: the others go on. */
async function importFile(app: App, { path, index, count, replaces }: { path: string; index: number; count: number; replaces?: string }): Promise<ImportResult> {
  const file = basename(path);
  const tell = (step: "Reading" | "Downloading pictures", done: number, total: number) =>
    sendToPage(app, "import:progress", { file, index, count, step, done, total });
  tell("Reading", 0, 0);
  try {
    const { bytes, missing } = /\.json$/i.test(path)
      ? await packageFromOrvaneExport(path, tell)
      : { bytes: await readFile(path), missing: [] };
    const lost = await hangingDrawings(app.shell, readPackage(bytes).assets);
    const { id, name, assetsAdded, assetsShared, bytesSaved, replaced, kept } = app.vault.importPackage(bytes, { id: replaces, lost, alongside: unsavedWorkOf(app.vault) });
    if (replaced) app.cameIn.replaced(id, kept?.id);
    // Not once all files are in: the app may be closed before.
    for (const design of kept ? [id, kept.id] : [id]) app.vault.noteCoverDue(design, true);
    return {
      file, path, ok: true, id, name, assetsAdded, assetsShared, bytesSaved, replaced,
      ...(kept && { kept }),
      ...(missing.length > 0 && { missing }),
      covered: false,
    };
  } catch (error) {
    return { file, path, ok: false, error: inWords(error).message, retryable: error instanceof RetryableError };
  }
}

/** The designs are in the library by now: covers that can't be drawn don't undo that. */
async function drewCovers(app: App, ids: string[]): Promise<boolean> {
  if (ids.length === 0) return false;
  try {
    return (await drawCovers(app, ids)).made > 0;
  } catch (error) {
    console.warn(`library: covers could not be drawn: ${(error as Error).message}`);
    return false;
  }
}
