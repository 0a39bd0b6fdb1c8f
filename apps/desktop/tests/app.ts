import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import type { ShellWindow } from "@wenucraft/desktop-shell";
import type { App } from "../src/app";
import { inPage } from "../src/page-driver/page-tools";
import { start } from "../src/start";

export interface RunningApp {
  /** The main process itself: the library, the test seams, the shell. */
  app: App;
  window: ShellWindow;
  /** A folder of this run, thrown away at its end; the library lies in it unless another was given. */
  folder: string;
  /** Evaluates in the editor page: `wenu` is there, promises are awaited. */
  page<T = unknown>(script: string): Promise<T>;
  /** Clicks like a person, at the middle of the first element that matches, once there is one; two times are a double click. */
  click(selector: string, times?: number): Promise<void>;
  /** Settles with the exit code once the app has ended by itself. */
  ended: Promise<number>;
  stop(): Promise<void>;
}

/**
 * Starts the app with its built pages in a real window (the display is the caller's), on a library of its own,
 * with preferences of its own. The main process runs in the caller's, so that a test can reach all of it.
 */
export async function startApp({ library, args = [] }: { library?: string; args?: string[] } = {}): Promise<RunningApp> {
  const folder = mkdtempSync(join(tmpdir(), "wenu-app-"));
  const settings = process.env["XDG_CONFIG_HOME"];
  process.env["XDG_CONFIG_HOME"] = join(folder, "settings");
  let exited = (_code: number) => {};
  const ended = new Promise<number>((resolve) => (exited = resolve));
  const clean = () => {
    if (settings === undefined) delete process.env["XDG_CONFIG_HOME"];
    else process.env["XDG_CONFIG_HOME"] = settings;
    rmSync(folder, { recursive: true, force: true });
  };

  const app = await start({
    folder: resolve("apps/desktop/dist"),
    args: [`--vault=${library ?? join(folder, "library")}`, ...args],
    exit: exited,
  });
  const window = app?.mainWindow;
  if (!app || !window) {
    clean();
    throw new Error(`The app ended with code ${await ended}.`);
  }
  return {
    app,
    window,
    folder,
    ended,
    page: (script) => window.evaluate(script),
    async click(selector, times = 1) {
      const { x, y } = await inPage(window)(({ atRest, find }, selector) => atRest(() => {
        const element = find(`${selector}:not(:disabled)`);
        if (!element) return;
        element.scrollIntoView({ block: "nearest" });
        const { left, top, width, height } = element.getBoundingClientRect();
        return { x: left + width / 2, y: top + height / 2 };
      }), selector);
      await window.input.mouse({ type: "move", x, y });
      for (let click = 0; click < times; click += 1) {
        // The browser counts to three.
        const clickCount = 1 + (click % 3);
        await window.input.mouse({ type: "down", x, y, clickCount });
        await window.input.mouse({ type: "up", x, y, clickCount });
      }
    },
    async stop() {
      await app.end(0);
      clean();
    },
  };
}
