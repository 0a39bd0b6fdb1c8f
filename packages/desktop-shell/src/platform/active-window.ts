import { isInstalled, run } from "./programs";

const PROGRAM = "xdotool";

/** The window that a dialog opened now belongs to; null where the desktop doesn't tell. */
export async function activeWindow(): Promise<string | null> {
  if (!isInstalled(PROGRAM)) return null;
  const { code, output } = await run(PROGRAM, ["getactivewindow"]);
  return code === 0 ? output.trim() : null;
}

/** Not every dialog program keeps its dialog above the window that it belongs to. */
export function raiseWindowOf(pid: number): void {
  if (isInstalled(PROGRAM)) void run(PROGRAM, ["search", "--all", "--onlyvisible", "--pid", `${pid}`, "--name", "", "windowactivate"]);
}
