/** Has the built app's own page draw the covers, as it does after a save. */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { createShell } from "@wenucraft/desktop-shell";
import type { Vault } from "@wenucraft/vault";
import { generateCovers } from "../../desktop/src/exports/covers/covers";
import { schemeHandler } from "../../desktop/src/files/scheme";
import { resolveDesign } from "../../desktop/src/page-form/resolve-design";

const app = (path: string) => fileURLToPath(new URL(`../../desktop/${path}`, import.meta.url));

export async function drawCovers(vault: Vault): Promise<void> {
  const profile = mkdtempSync(join(tmpdir(), "wenu-seed-"));
  const shell = await createShell({
    appId: "wenucraft-seed", appName: "Wenucraft", version: "1", userDataDir: profile, temporaryProfile: true,
    schemes: { wenu: schemeHandler({ app: app("assets"), vault: vault.root }) },
  });
  try {
    const ids = vault.list({ limit: 500 }).map(({ id }) => id);
    const rendererHtml = app("dist/renderer/index.html");
    const { failed } = await generateCovers({ shell, vault, ids, resolve: (id) => resolveDesign(vault, id), rendererHtml });
    if (failed > 0) throw new Error(`${failed} cover(s) could not be drawn.`);
  } finally {
    await shell.dispose();
    rmSync(profile, { recursive: true, force: true });
  }
}
