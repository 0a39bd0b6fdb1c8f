import { spawn } from "node:child_process";
import { dirname } from "node:path";
import { pathToFileURL } from "node:url";
import type { Desktop } from "../types";
import { isInstalled, run } from "./programs";

/** The system's own programs for files and addresses. */
export const desktop: Desktop = {
  async showFile(file) {
    if (!(await selectFile(file))) await open(dirname(file));
  },
  openFolder: open,
  openAddress: open,
};

/** Every common file browser answers this call; without one the folder alone is shown. */
async function selectFile(file: string): Promise<boolean> {
  if (!isInstalled("gdbus")) return false;
  const { code } = await run("gdbus", [
    "call", "--session", "--timeout", "5",
    "--dest", "org.freedesktop.FileManager1", "--object-path", "/org/freedesktop/FileManager1",
    "--method", "org.freedesktop.FileManager1.ShowItems", JSON.stringify([pathToFileURL(file).href]), "",
  ]);
  return code === 0;
}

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
