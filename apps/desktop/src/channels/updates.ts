import type { App } from "../app";
import type { Updater } from "../updates/updater";
import type { Handlers } from "./handlers";

export const updateChannels = (app: App, updater: Updater) => ({
  "update:state": () => updater.state,
  "update:check": () => updater.check(),

  "update:install": () => {
    if (updater.state.status !== "ready") return false;
    // The page gets its answer before the window goes.
    setImmediate(() => {
      app.restart = true;
      void app.shell.quit();
    });
    return true;
  },

  "update:download": async () => {
    if (updater.downloadUrl) await app.shell.desktop.openAddress(updater.downloadUrl);
  },
}) satisfies Partial<Handlers>;
