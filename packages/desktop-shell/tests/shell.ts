import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createShell, type Shell, type ShellOptions, type ShellWindow, type WindowOptions } from "../src";

export interface TestShell {
  shell: Shell;
  folder: string;
  /** A visible window with a page. */
  open(html: string, options?: Partial<WindowOptions>): Promise<ShellWindow>;
  end(): Promise<void>;
}

export async function testShell(options: Partial<ShellOptions> = {}): Promise<TestShell> {
  const folder = mkdtempSync(join(tmpdir(), "shell-test-"));
  const shell = await createShell({ appId: "shelltest", appName: "Shell test", version: "1", userDataDir: folder, ...options });
  return {
    shell,
    folder,
    async open(html, options) {
      const window = await shell.createWindow({ visible: true, width: 800, height: 600, ...options });
      await window.loadHtml(html, { allowScripts: true });
      return window;
    },
    async end() {
      await shell.dispose();
      rmSync(folder, { recursive: true, force: true });
    },
  };
}
