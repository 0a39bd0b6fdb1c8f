/*
 * Describes the app's menu as data for the shell. Entries with a role name a standard action and
 * carry no code here; the two under Help act on the shared `app`.
 */
import type { MenuItem } from "@wenucraft/desktop-shell";
import type { App } from "./app";
import { saveLog } from "./log/report";

/**
 * On macOS an app outlives its windows, so File closes there and quits elsewhere. The Help entries
 * read `app` when they are chosen.
 */
export const appMenu = (app: App): MenuItem[] => [
  { label: "File", submenu: [{ type: "role", role: process.platform === "darwin" ? "close" : "quit" }] },
  {
    label: "Edit",
    submenu: [
      { type: "role", role: "undo" },
      { type: "role", role: "redo" },
      { type: "separator" },
      { type: "role", role: "cut" },
      { type: "role", role: "copy" },
      { type: "role", role: "paste" },
      { type: "role", role: "selectAll" },
    ],
  },
  { label: "View", submenu: [{ type: "role", role: "fullscreen" }, { type: "separator" }, { type: "role", role: "developerTools" }] },
  { label: "Window", submenu: [{ type: "role", role: "minimize" }, { type: "role", role: "close" }] },
  {
    label: "Help",
    submenu: [
      { label: "Save log…", run: () => void saveLog(app) },
      { label: "Show the library folder", run: () => void app.shell.desktop.openFolder(app.places.VAULT_DIR) },
    ],
  },
];
