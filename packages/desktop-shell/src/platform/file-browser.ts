import { pathToFileURL } from "node:url";
import { isInstalled, run } from "./programs";

const BROWSER = "org.freedesktop.FileManager1";
const GNOME_BROWSER = "org.gnome.Nautilus";

/** Every common file browser answers this call. */
export const selectFile = async (file: string): Promise<boolean> => (await call(BROWSER, `${BROWSER}.ShowItems`, addresses(file), "")) !== null;

/** On Wayland, a window of GNOME's file browser that shows the folder already stays behind the app: only a new one comes to the front. */
export async function openNewWindow(folder: string): Promise<boolean> {
  if (!process.env["WAYLAND_DISPLAY"]) return false;
  const isRunning = await call("org.freedesktop.DBus", "org.freedesktop.DBus.NameHasOwner", GNOME_BROWSER);
  if (!isRunning?.includes("true")) return false;
  const before = await windows();
  if ((await call(GNOME_BROWSER, "org.gtk.Application.Open", addresses(folder), "new-window", "{}")) === null) return false;
  // Before it is listed, a file would be selected in a window behind the app.
  for (const end = Date.now() + 3000; before !== null && before === (await windows()) && Date.now() < end; );
  return true;
}

const windows = () => call(BROWSER, "org.freedesktop.DBus.Properties.Get", BROWSER, "OpenWindowsWithLocations");

const addresses = (path: string) => JSON.stringify([pathToFileURL(path).href]);

/** Asks a program of the desktop; null when it doesn't answer. */
async function call(program: string, method: string, ...args: string[]): Promise<string | null> {
  if (!isInstalled("gdbus")) return null;
  const path = `/${program.replaceAll(".", "/")}`;
  const { code, output } = await run("gdbus", ["call", "--session", "--timeout", "5", "--dest", program, "--object-path", path, "--method", method, ...args]);
  return code === 0 ? output : null;
}
