import { spawn } from "node:child_process";
import { existsSync } from "node:fs";
import { join } from "node:path";
import { claimInstance, createShell, systemPaths } from "@wenucraft/desktop-shell";
import type { App } from "./app";
import { appMenu } from "./app-menu";
import { launchOptions } from "./arguments";
import { registerIpc } from "./channels";
import { ending } from "./ending";
import { EXPORTERS } from "./exports";
import { schemeHandler } from "./files/scheme";
import { mirrorConsole, startLog } from "./log/log";
import { LOOK } from "./look";
import { openMainWindow } from "./main-window";
import { cannotOpen, openLibrary, releaseStaleLinks } from "./open-library";
import { describe, findPlaces } from "./places";
import { CameIn } from "./recovery/came-in";
import { noSeams } from "./seams";
import { onSignal } from "./signals";
import { Told, told } from "./told";
import { drawCoversDue } from "./refresh-cover";
import { runUnattended } from "./unattended";
import { Updater } from "./updates/updater";

export interface StartOptions {
  /** The folder of the main script. */
  folder: string;
  args: string[];
  /** Ends the process, after everything has been closed. */
  exit: (code: number) => void;
}

/** Opens the library and shows it in the app's window. Answers null when the app ended on the way. */
export async function start({ folder, args, exit }: StartOptions): Promise<App | null> {
  const description = describe(folder);
  const places = findPlaces(folder, args, systemPaths().applicationData);
  const launch = launchOptions(args);
  const unattended = launch.selfTest || launch.mode !== null;
  const { atEnd, end } = ending(exit);

  let app: App | null = null;
  let updater: Updater | null = null;
  // These two run last: nothing of the app is in use any more, and then the new version is in its place.
  atEnd(() => app?.restart && startAgain(folder, args));
  atEnd(() => updater?.finish());
  try {
    const library = await claimInstance(places.VAULT_DIR, args, { quiet: unattended }).catch(cannotOpen);
    if (!library) {
      // The first start has brought its window to the front: only unattended runs wanted more.
      if (unattended) throw new Told(`The library ${places.VAULT_DIR} is in use.`);
      await end(0);
      return null;
    }
    atEnd(() => library.release());
    // A browser profile serves one browser: with another library open beside this one it is taken.
    const profile = launch.selfTest ? null : await claimInstance(places.userData, [], { quiet: true }).catch(told);
    atEnd(() => profile?.release());

    const shell = await createShell({
      appId: "wenucraft",
      appName: "Wenucraft",
      version: description.version,
      icon: join(places.APP_ASSETS, "icon.png"),
      look: LOOK,
      browser: process.env["WENU_CHROMIUM"],
      userDataDir: places.userData,
      temporaryProfile: profile === null,
      schemes: { wenu: schemeHandler({ app: places.APP_ASSETS, vault: places.VAULT_DIR }) },
    }).catch(told);
    atEnd(() => shell.dispose());
    let blockedRequests = 0;
    shell.filterRequests((url) => {
      blockedRequests += 1;
      console.warn(`[blocked] ${url.slice(0, 100)}`);
      return false;
    });

    const vault = openLibrary(places.VAULT_DIR);
    atEnd(() => vault.close());
    atEnd(startLog(places.LOG_FILE));
    console.log(`Wenucraft ${description.version} starting — ${process.platform} ${process.arch}, shell ${shell.versions.shell}`);
    releaseStaleLinks(vault);

    app = {
      places,
      description,
      launch,
      shell,
      vault,
      exporters: { ...EXPORTERS },
      seams: noSeams(),
      mainWindow: null,
      get blockedRequests() {
        return blockedRequests;
      },
      editorDirty: false,
      allowClose: false,
      lastExportDir: null,
      lastOpenDir: null,
      covers: { waiting: new Set(), isDrawing: false },
      cameIn: new CameIn(vault),
      restart: false,
      end,
    };
    updater = new Updater(app);
    const answer = registerIpc(app, updater);
    updater.start();
    shell.setApplicationMenu(appMenu(app));
    atEnd(onSignal(() => (unattended ? end(1) : shell.quit()), () => end(1)));

    if (!existsSync(places.EDITOR_HTML)) throw new Told("Editor not built. Run: npm run build");
    if (launch.selfTest) await shell.clearLocalStorage();
    shell.onAllWindowsClosed(() => void end(0));
    const window = await openMainWindow(app, answer).catch(told);
    // Who starts the app while it closes gets it anew.
    library.onSecondStart(() => void window.focus().catch(() => (app!.restart = true)));
    await window.loadFile(places.EDITOR_HTML);
    console.log(`vault: ${places.VAULT_DIR}`);
    if (launch.smokeLog) atEnd(mirrorConsole(launch.smokeLog));
  } catch (error) {
    // Without a window nobody could end a process that holds the library.
    console.error(error instanceof Told ? error.message : error);
    await end(1);
    return null;
  }

  if (!unattended) drawCoversDue(app);
  await runUnattended(app);
  return app;
}

function startAgain(folder: string, args: string[]): void {
  spawn(process.execPath, [join(folder, "main.js"), ...args], { detached: true, stdio: "ignore" }).unref();
}
