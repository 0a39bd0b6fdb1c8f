import { isInstalled, run } from "./programs";

/** The window that a dialog opened now belongs to; null where the desktop doesn't tell. */
export async function activeWindow(): Promise<string | null> {
  if (!isInstalled("xprop")) return null;
  const { output } = await run("xprop", ["-root", "_NET_ACTIVE_WINDOW"]);
  return /# (0x[1-9a-f][\da-f]*)/.exec(output)?.[1] ?? null;
}

/** Not every dialog program keeps its dialog above the window that it belongs to. */
export function raiseWindowOf(pid: number): void {
  if (isInstalled("xdotool")) void run("xdotool", ["search", "--all", "--onlyvisible", "--pid", `${pid}`, "--name", "", "windowactivate"]);
}
