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
    background: [30, 31, 34],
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
  reopenAfterCrash(app, window);
  return window;
}

/** The page's unsaved work lies in its recovery copy, which the page offers when it is back. */
function reopenAfterCrash(app: App, window: ShellWindow): void {
  let last = 0;
  window.onCrashed((reason) => {
    console.error(`[ui] ${reason}`);
    app.editorDirty = false;
    // A page that fails as soon as it is loaded would fail for ever.
    const isFirst = Date.now() - last > 10_000;
    last = Date.now();
    if (isFirst) window.reload().catch((error: Error) => console.error(`[ui] not loaded again: ${error.message}`));
  });
}
