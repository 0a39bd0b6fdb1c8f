import { execFileSync } from "node:child_process";
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { browserFlags } from "./browser/flags";
import { findBrowser } from "./platform/browser-program";
import type { Clipboard, Desktop, Dialogs, Images, Shell, ShellOptions, ShellWindow, WindowOptions } from "./types";
import { HiddenWindows } from "./window/hidden-windows";
import { Listeners } from "./window/listeners";
import { firstPage, VisibleWindows } from "./window/visible-windows";

const VERSION = "0.1.0";

export async function createShell(options: ShellOptions): Promise<Shell> {
  const { appId, schemes = {}, browser: program = findBrowser() } = options;
  const temporary: string[] = [];
  const makeTemporary = () => {
    const folder = mkdtempSync(join(tmpdir(), `${appId}-`));
    temporary.push(folder);
    return folder;
  };
  let allow: (url: string) => boolean = () => false;
  const common = { name: appId, program, schemes, mayLeave: (url: string) => allow(url) };
  const profile = options.temporaryProfile ? makeTemporary() : join(options.userDataDir, "browser");
  mkdirSync(profile, { recursive: true });

  const visible = new VisibleWindows({
    ...common,
    flags: (first) => [
      ...browserFlags({ profile, headless: false }),
      `--class=${appId}`,
      `--window-size=${first.width},${first.height}`,
      `--app=${firstPage({ ...first, title: first.title ?? options.appName })}`,
    ],
  });
  const hidden = new HiddenWindows({ ...common, flags: () => browserFlags({ profile: makeTemporary(), headless: true }) });
  const allClosed = new Listeners<[]>();
  const windows = () => [...visible.windows.values(), ...hidden.windows.values()];
  let disposing: Promise<void> | null = null;

  return {
    versions: { shell: VERSION, browser: versionOf(program), node: process.versions.node },
    clipboard: missing<Clipboard>("clipboard"),
    dialogs: missing<Dialogs>("dialogs"),
    desktop: missing<Desktop>("desktop"),
    images: missing<Images>("images"),

    async createWindow(wanted: WindowOptions): Promise<ShellWindow> {
      const window = await (wanted.visible ? visible : hidden).open(wanted);
      if (wanted.visible) {
        window.onClosed(() => {
          if ([...visible.windows.values()].every(({ closed }) => closed)) allClosed.call();
        });
      }
      return window;
    },
    windows,
    filterRequests(filter) {
      allow = filter;
    },
    async clearLocalStorage() {
      for (const folder of ["Default/Local Storage", "Default/IndexedDB", "Default/Session Storage"]) rmSync(join(profile, folder), { recursive: true, force: true });
    },
    setApplicationMenu() {},
    onAllWindowsClosed: allClosed.add,
    async quit() {
      for (const window of [...visible.windows.values()]) await window.close();
    },
    dispose() {
      return (disposing ??= (async () => {
        await Promise.all([visible.end(), hidden.end()]);
        for (const folder of temporary) rmSync(folder, { recursive: true, force: true });
      })());
    },
  };
}

function versionOf(program: string): string {
  return /\d+(\.\d+)+/.exec(execFileSync(program, ["--version"], { encoding: "utf8", stdio: ["ignore", "pipe", "ignore"] }))?.[0] ?? "unknown";
}

function missing<T extends object>(name: string): T {
  return new Proxy({} as T, {
    get: () => () => Promise.reject(new Error(`The shell's ${name} can't be used yet.`)),
  });
}
