import { readFile, stat } from "node:fs/promises";
import { basename, extname } from "node:path";
import type { AddedFont } from "@wenucraft/bridge";
import { isFontFile } from "@wenucraft/design-format";
import type { App } from "../app";
import { askWhatToOpen } from "../dialogs/open-dialog";
import { assetUrl } from "../page-form/asset-url";
import type { Handlers } from "./handlers";

const MAX_FONT_BYTES = 30 * 1048576;
const FONT_EXT = ["ttf", "otf", "woff", "woff2"];

export const fontChannels = (app: App) => ({
  "fonts:list": () =>
    app.vault.listFonts().flatMap(({ family, name, ref, source, usedBy }) => {
      const url = assetUrl(app.vault, ref);
      return url ? [{ family, name, url, source, usedBy: usedBy ?? 0 }] : [];
    }),

  "fonts:add": async () => {
    const files = app.seams.forcedFontPaths ?? await askWhatToOpen(app, {
      title: "Add fonts to the library",
      button: "Add",
      multiple: true,
      filters: [{ name: "Fonts", extensions: FONT_EXT }],
    });
    if (!files?.length) return null;
    const added: AddedFont[] = [];
    const refused: string[] = [];
    for (const file of files) {
      const ext = extname(file).slice(1).toLowerCase();
      if (!FONT_EXT.includes(ext)) continue;
      const font = await readFont(file);
      if (typeof font === "string") {
        refused.push(font);
        continue;
      }
      const { family, name, shared, ref } = await app.vault.addFont(font, ext, basename(file, extname(file)));
      const url = ref && assetUrl(app.vault, ref);
      if (url) added.push({ family, name, url, source: "upload", usedBy: 0, shared });
    }
    if (refused.length > 0) throw new Error([...refused, ...(added.length > 0 ? ["the others were added"] : [])].join("; "));
    return added;
  },
}) satisfies Partial<Handlers>;

/** The file's bytes, or why it is refused. */
async function readFont(file: string): Promise<Uint8Array | string> {
  if ((await stat(file)).size > MAX_FONT_BYTES) return `${basename(file)} is larger than 30MB`;
  const bytes = await readFile(file);
  return isFontFile(bytes) ? bytes : `${basename(file)} is not a font`;
}
