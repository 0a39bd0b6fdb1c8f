import { readFileSync } from "node:fs";
import { homedir, tmpdir } from "node:os";
import { isAbsolute, join } from "node:path";
import type { SystemPaths } from "../types";

export function systemPaths(): SystemPaths {
  const home = homedir();
  const configuration = folderOf("XDG_CONFIG_HOME") ?? join(home, ".config");
  return { home, downloads: downloadsFolder(home, configuration), temp: tmpdir(), applicationData: configuration };
}

function folderOf(variable: string): string | null {
  const value = process.env[variable];
  return value && isAbsolute(value) ? value : null;
}

/** The person's own choice of folder, in whatever language the desktop named it. */
function downloadsFolder(home: string, configuration: string): string {
  try {
    const [, chosen] = /^XDG_DOWNLOAD_DIR="(.+)"$/m.exec(readFileSync(join(configuration, "user-dirs.dirs"), "utf8")) ?? [];
    const folder = chosen?.replace(/^\$HOME/, home);
    if (folder && isAbsolute(folder)) return folder;
  } catch {
    // No desktop has written the file.
  }
  return join(home, "Downloads");
}
