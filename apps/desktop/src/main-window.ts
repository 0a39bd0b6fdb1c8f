import { EVENT_CHANNELS, REQUEST_CHANNELS } from "@wenucraft/bridge";
import type { ShellWindow } from "@wenucraft/desktop-shell";
import { type App, sendToPage } from "./app";
import { openLink } from "./links";

/** The one window that a person works in. Its page reaches the rest of the app only through `handle`. */
export async function openMainWindow(app: App, handle: (channel: string, args: unknown[]) => unknown): Promise<ShellWindow> {
  const window = await app.shell.createWindow({
    visible: true,
    title: "Wenucraft",
    width: 1280,
    height: 880,
    background: "#1e1f22",
    bridge: { global: "wenu", methods: REQUEST_CHANNELS, events: EVENT_CHANNELS, pathForFile: "pathForFile", handle },
  });
  app.mainWindow = window;
  window.onClosed(() => (app.mainWindow = null));
  window.onConsole(({ text }) => console.log(`[ui] ${text.slice(0, 200)}`));
  window.onExternalLink((url) => void openLink(app, url));
  window.onClose(() => {
    if (app.allowClose || !app.editorDirty) return true;
    // The page asks the person, and says when the window may go.
    sendToPage(app, "app:close-requested", undefined);
    return false;
  });
  return window;
}
