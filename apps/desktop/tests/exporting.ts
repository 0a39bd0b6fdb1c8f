import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import type { DesignDocument } from "@wenucraft/design-format";
import { createShell, type Shell } from "@wenucraft/desktop-shell";
import { schemeHandler } from "../src/files/scheme";

/** What exporters need, without an app: invisible windows, the built page that draws, and a folder of files that designs may use. */
export interface ExportStudio {
  shell: Shell;
  rendererHtml: string;
  folder: string;
  /** The same, as exporters call it. */
  vaultRoot: string;
  /** Stores a file where pages find it, and answers its address. */
  store(name: string, bytes: Uint8Array): string;
  close(): Promise<void>;
}

export async function openStudio(): Promise<ExportStudio> {
  const folder = mkdtempSync(join(tmpdir(), "wenu-studio-"));
  const appId = "wenucraft-studio";
  const shell = await createShell({
    appId, appName: appId, version: "1", userDataDir: join(folder, "browser"), temporaryProfile: true,
    schemes: { wenu: schemeHandler({ app: folder, vault: folder }) },
  });
  return {
    shell,
    rendererHtml: resolve("apps/desktop/dist/renderer/index.html"),
    folder,
    vaultRoot: folder,
    store(name, bytes) {
      mkdirSync(join(folder, "assets"), { recursive: true });
      writeFileSync(join(folder, "assets", name), bytes);
      return `wenu://vault/assets/${name}`;
    },
    async close() {
      await shell.dispose();
      rmSync(folder, { recursive: true, force: true });
    },
  };
}

/** A document as pages hold it. */
export const pageForm = (document: DesignDocument, more: Partial<PageDesign> = {}): PageDesign =>
  ({ ...document, id: "wenu_test", fontUrls: {}, ...more }) as PageDesign;
