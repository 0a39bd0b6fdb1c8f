import { readFileSync } from "node:fs";
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { systemPaths } from "@wenucraft/desktop-shell";
import type { App } from "../app";
import { previousLog } from "./log";

/** Both log files with a few lines on the build, the system and the library, to send along with a problem. */
function logReport(app: App): string {
  const { LOG_FILE, VAULT_DIR } = app.places;
  const { shell, browser } = app.shell.versions;
  return [
    `Wenucraft ${app.description.version}`,
    `${process.platform} ${process.arch}, shell ${shell}, chromium ${browser}`,
    `library: ${VAULT_DIR}${totals(app)}`,
    `saved: ${new Date().toISOString()}`,
    "",
    contentOf(previousLog(LOG_FILE)),
    contentOf(LOG_FILE),
  ].join("\n");
}

/** Answers the path written, or null when the person cancelled. */
export async function saveLog(app: App): Promise<string | null> {
  const name = `wenucraft-log-${new Date().toISOString().slice(0, 10)}.txt`;
  const target = app.seams.forcedLogPath
    ?? await app.shell.dialogs.save(app.mainWindow, { title: "Save log", defaultPath: join(systemPaths().downloads, name) });
  if (!target) return null;
  await writeFile(target, logReport(app));
  return target;
}

function totals(app: App): string {
  try {
    const { designs, assets, assetBytes } = app.vault.stats();
    return ` (designs ${designs}, files ${assets}, ${Math.round(assetBytes / 1048576)}MB)`;
  } catch {
    return "";
  }
}

function contentOf(file: string): string {
  try {
    return readFileSync(file, "utf8");
  } catch {
    return "";
  }
}
