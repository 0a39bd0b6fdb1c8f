import { stat, writeFile } from "node:fs/promises";
import { createReadStream, existsSync } from "node:fs";
import { dirname } from "node:path";
import type { MediaListRow, PictureListRow } from "@wenucraft/bridge";
import type { AssetListRow } from "@wenucraft/vault";
import type { App } from "../app";
import { fileNameFrom } from "../dialogs/file-names";
import { askWhereToSave } from "../dialogs/save-dialog";
import { replaceFile } from "../files/replace-file";
import { assetUrl, libraryUrl } from "../page-form/asset-url";
import { asRecord, asText, type Handlers } from "./handlers";
import { AUDIO_MIME_BY_EXT, CLIP_EXT, PICTURE_EXT, saveWords } from "./media-types";

/** Each list's length. */
const MOST = 5000;

/** Stored pictures, clips and tracks: their lists, and what a person does with one of them. */
export const pictureChannels = (app: App) => ({
  "pictures:list": () => listRows(app, app.vault.newestAssets(Object.keys(PICTURE_EXT), { kind: "image", limit: MOST })),
  "clips:list": () => mediaList(app, CLIP_EXT),
  "music:list": () => mediaList(app, AUDIO_MIME_BY_EXT),

  "pictures:use": (id, hash) => {
    const ref = app.vault.linkAsset(asText(id), asText(hash));
    const url = ref && assetUrl(app.vault, ref);
    if (!ref || !url) throw new Error("That picture is no longer in the library.");
    return { ref, url, mime: PICTURE_EXT[ref.slice(ref.lastIndexOf(".") + 1).toLowerCase()] ?? "image/png" };
  },

  "picture:rename": (hash, name) => {
    if (!app.vault.renameAsset(asText(hash), asText(name))) throw new Error("That file is no longer in the library.");
    return { renamed: true };
  },

  "picture:remove": (hash, options) => {
    const report = app.vault.removeAsset(asText(hash), { force: asRecord(options)["force"] === true });
    if (report.removed) console.log(`library: removed picture ${asText(hash).slice(0, 12)}…`);
    return report;
  },

  "picture:save": async (hash, extension, name) => {
    const ext = asText(extension).toLowerCase().replace(/[^a-z0-9]/g, "") || "png";
    const [word, label] = saveWords(ext);
    const file = storedFile(app, asText(hash));
    if (!file) throw new Error(`That ${word} is no longer in the library.`);

    let target = app.seams.forcedExportPath;
    if (!target) {
      const proposed = asText(name).replace(/\.[A-Za-z0-9]+$/, "");
      target = await askWhereToSave(app, {
        title: `Save ${word}`,
        button: "Save",
        name: fileNameFrom(proposed, 80, `${word}-${asText(hash).slice(0, 8)}`),
        extension: ext,
        label,
        folder: app.lastExportDir,
      });
      if (!target) return null;
      app.lastExportDir = dirname(target);
    }
    // Some network folders refuse a plain copy.
    await replaceFile(target, (unfinished) => writeFile(unfinished, createReadStream(file)));
    return { path: target, bytes: (await stat(target)).size };
  },
}) satisfies Partial<Handlers>;

/** The page's hash becomes part of a path: only its exact form will do. */
function storedFile(app: App, hash: string): string | null {
  const file = /^[0-9a-f]{64}$/.test(hash) ? app.vault.resolve(`${hash}.file`) : null;
  return file && existsSync(file) ? file : null;
}

const mediaList = (app: App, types: Record<string, string>): MediaListRow[] =>
  listRows(app, app.vault.newestAssets(Object.keys(types), { limit: MOST })).map((row) => ({ ...row, mime: types[row.ext] ?? "" }));

function listRows(app: App, assets: AssetListRow[]): PictureListRow[] {
  const designs = app.vault.designNames(assets.map(({ hash }) => hash));
  return assets.map(({ hash, ext, bytes, source, name, path }, index) => ({
    hash,
    ext: ext.toLowerCase(),
    bytes,
    source,
    name,
    url: libraryUrl(path),
    designs: designs[index]!,
  }));
}
