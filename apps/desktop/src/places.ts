import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { libraryFolder } from "./arguments";

/** Where the app finds its own files and the person's, fixed for the whole run. */
export interface Places {
  VAULT_DIR: string;
  LOG_FILE: string;
  /** An installed copy, as opposed to one that runs from its sources. */
  PACKAGED: boolean;
  EDITOR_HTML: string;
  RENDERER_HTML: string;
  APP_ASSETS: string;
  /** Holds the library unless another folder was named, and what the browser keeps. */
  userData: string;
  /** The folder of the main script. */
  folder: string;
}

export interface AppDescription {
  name: string;
  version: string;
  /** Signed for a system that lets only signed apps replace themselves. */
  wenuSigned?: boolean;
  /** Where updates come from, and the key that they must be signed with. */
  wenuUpdates?: { url: string; publicKey: string };
}

export function findPlaces(folder: string, args: string[], applicationData: string): Places {
  // Packaging puts the app's description beside the main script.
  const PACKAGED = existsSync(join(folder, "package.json"));
  const userData = join(applicationData, describe(folder).name);
  const VAULT_DIR = libraryFolder(args, { packaged: PACKAGED, userData });
  return {
    VAULT_DIR,
    LOG_FILE: join(VAULT_DIR, "logs", "app.log"),
    PACKAGED,
    EDITOR_HTML: PACKAGED ? join(folder, "editor", "index.html") : join(folder, "../../editor-ui/dist/browser/index.html"),
    RENDERER_HTML: join(folder, "renderer", "index.html"),
    APP_ASSETS: join(folder, PACKAGED ? "assets" : "../assets"),
    userData,
    folder,
  };
}

export function describe(folder: string): AppDescription {
  const file = [join(folder, "package.json"), join(folder, "../package.json")].find(existsSync);
  if (!file) throw new Error("The app's own description is missing: install it again.");
  return JSON.parse(readFileSync(file, "utf8")) as AppDescription;
}
