import type { AssetListRow } from "@wenucraft/bridge";
import type { App } from "../app";
import { ask } from "../dialogs/ask";
import { libraryUrl } from "../page-form/asset-url";
import type { Handlers } from "./handlers";

/** Clips, sound and some fonts are stored as plain files: their extension tells what they are. */
const KINDS: [RegExp, AssetListRow["kind"]][] = [
  [/^(mp4|webm|mov|m4v)$/i, "video"],
  [/^(mp3|m4a|aac|wav|ogg|oga)$/i, "audio"],
  [/^(ttf|otf|woff2?)$/i, "font"],
];

/** What the library stores, and the deletion of what no design uses. */
export const assetChannels = (app: App) => ({
  "assets:list": (orphansOnly) => {
    const assets = app.vault.listAssets({ orphansOnly: Boolean(orphansOnly), limit: 500 });
    const designs = app.vault.designNames(assets.map(({ hash }) => hash));
    return assets.map(({ hash, kind, ext, bytes, usedBy, path }, index) => ({
      hash,
      kind: KINDS.find(([pattern]) => pattern.test(ext))?.[1] ?? (kind as AssetListRow["kind"]),
      ext,
      bytes,
      usedBy,
      url: libraryUrl(path),
      designs: designs[index]!,
    }));
  },

  "assets:totals": (orphansOnly) => app.vault.assetTotals({ orphansOnly: Boolean(orphansOnly) }),

  "assets:reclaim": async () => {
    const { files, bytes } = app.vault.assetTotals({ orphansOnly: true });
    if (files === 0) return { deleted: 0, bytesFreed: 0 };
    const answer = await ask(app, {
      kind: "question",
      title: "Reclaim unused files",
      message: `Delete ${files} unused file(s)?`,
      detail: `Frees ${(bytes / 1048576).toFixed(1)}MB. Nothing any design uses is touched. Pictures in your library that no design is using are included, so anything you uploaded and have not placed yet goes too.`,
      buttons: ["Cancel", "Reclaim"],
      defaultButton: 1,
      cancelButton: 0,
    });
    return answer === 1 ? app.vault.reclaimOrphans() : { deleted: 0, bytesFreed: 0 };
  },
}) satisfies Partial<Handlers>;
