import { execFileSync } from "node:child_process";
import { readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { browserFlags } from "./browser/flags";
import { prepareProfile } from "./browser/profile";
import { clipboardOf } from "./clipboard";
import { imagesWith } from "./images";
import { ApplicationMenu, type MenuOrigin } from "./menu/application-menu";
import { surfaceStyles } from "./page/styles";
import { findBrowser } from "./platform/browser-program";
import { desktop } from "./platform/desktop";
import { askForFiles, type FileQuestion } from "./platform/file-dialogs";
import { requireScreen } from "./platform/screen";
import { temporaryFolder } from "./temporary-folder";
import type { Shell, ShellOptions, ShellWindow } from "./types";
import type { BrowserWindowsOptions } from "./window/browser-windows";
import { HiddenWindows } from "./window/hidden-windows";
import { Listeners } from "./window/listeners";
import { firstPage, VisibleWindows } from "./window/visible-windows";
import type { BrowserWindow } from "./window/window";

const VERSION = "0.1.0";

export async function createShell(options: ShellOptions): Promise<Shell> {
  const { appId, schemes = {}, browser: program = findBrowser() } = options;
  const scratch = temporaryFolder(appId);
  const profile = options.temporaryProfile ? join(scratch, "visible") : join(options.userDataDir, "browser");
  const menu = new ApplicationMenu(quit);
  const allClosed = new Listeners<[]>();
  const ending = new AbortController();
  let allow: (url: string) => boolean = () => false;
  let browserVersion: string | null = null;
  let disposing: Promise<void> | null = null;

  const common: Omit<BrowserWindowsOptions, "flags"> = {
    name: appId,
    program,
    scratch,
    schemes,
    look: { styles: surfaceStyles(options.look), icon: options.icon ? `data:image/png;base64,${readFileSync(options.icon, "base64")}` : null },
    mayLeave: (url) => allow(url),
    onMenu: (window, what, detail) => {
      const done = what === "menu" ? menu.open(window, detail as MenuOrigin) : menu.press(window, detail);
      // The window may close while its menu is open.
      done.catch(() => {});
    },
  };
  const visible = new VisibleWindows({
    ...common,
    flags(first) {
      prepareProfile(profile);
      return [
        ...browserFlags({ profile, headless: false }),
        `--class=${appId}`,
        `--window-size=${first.width},${first.height}`,
        `--app=${firstPage({ ...first, title: first.title ?? options.appName })}`,
      ];
    },
  });
  const hidden = new HiddenWindows({
    ...common,
    flags() {
      const profile = join(scratch, "hidden");
      prepareProfile(profile);
      return browserFlags({ profile, headless: true });
    },
  });

  async function quit(): Promise<void> {
    for (const window of [...visible.windows.values()]) await window.close();
  }

  function frontWindow(): BrowserWindow {
    const window = [...visible.windows.values()].at(-1);
    if (!window) throw new Error("There is no window.");
    return window;
  }

  async function ask(owner: ShellWindow | null, question: FileQuestion): Promise<string[] | null> {
    const show = (onStarted?: (raise: () => void) => void) => askForFiles(question, ending.signal, onStarted);
    const window = [...visible.windows.values()].find((window) => window === owner);
    return window ? window.whileWaiting(show) : show();
  }

  return {
    versions: {
      shell: VERSION,
      // Asking the program takes a while, and hardly anybody wants to know.
      get browser() {
        return (browserVersion ??= versionOf(program));
      },
    },
    clipboard: clipboardOf(frontWindow),
    dialogs: {
      open: (owner, question) => ask(owner, { ...question, save: false }),
      save: async (owner, question) => (await ask(owner, { ...question, save: true }))?.[0] ?? null,
    },
    desktop,
    images: imagesWith(() => hidden.openBlank()),

    async createWindow(wanted) {
      if (!wanted.visible) return hidden.open(wanted);
      requireScreen();
      const window = await visible.open(wanted);
      window.onClosed(() => {
        if ([...visible.windows.values()].every(({ closed }) => closed)) allClosed.call();
      });
      return window;
    },
    windows: () => [...visible.windows.values(), ...hidden.windows.values()],
    filterRequests(filter) {
      allow = filter;
    },
    async clearLocalStorage() {
      for (const folder of ["Local Storage", "IndexedDB", "Session Storage"]) rmSync(join(profile, "Default", folder), { recursive: true, force: true });
    },
    setApplicationMenu(items) {
      menu.items = items;
    },
    onAllWindowsClosed: allClosed.add,
    quit,
    dispose() {
      return (disposing ??= (async () => {
        ending.abort();
        await Promise.all([visible.end(), hidden.end()]);
        rmSync(scratch, { recursive: true, force: true });
      })());
    },
  };
}

function versionOf(program: string): string {
  return /\d+(\.\d+)+/.exec(execFileSync(program, ["--version"], { encoding: "utf8", stdio: ["ignore", "pipe", "ignore"] }))?.[0] ?? "unknown";
}
