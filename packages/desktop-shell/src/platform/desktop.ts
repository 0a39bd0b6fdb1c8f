import { spawn } from "node:child_process";
import { dirname } from "node:path";
import type { Desktop } from "../types";
import { openNewWindow, selectFile } from "./file-browser";

/** The system's own programs for files and addresses. */
export const desktop: Desktop = {
  async showFile(file) {
    await openNewWindow(dirname(file));
    if (!(await selectFile(file))) await open(dirname(file));
  },
  async openFolder(folder) {
    if (!(await openNewWindow(folder))) await open(folder);
  },
  openAddress: open,
};

/** Some desktops' opener stays until the program that it started has ended: that one is not waited for. */
async function open(target: string): Promise<void> {
  const child = spawn("xdg-open", [target], { detached: true, stdio: "ignore" });
  child.unref();
  const code = await new Promise((resolve, reject) => {
    child.once("error", reject);
    child.once("exit", resolve);
    setTimeout(resolve, 3000, 0).unref();
  });
  if (code !== 0) throw new Error(`“${target}” could not be opened.`);
}
