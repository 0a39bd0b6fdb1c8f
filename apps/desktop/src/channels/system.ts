import type { App } from "../app";
import { saveLog } from "../log/report";
import { asText, type Handlers } from "./handlers";

export const systemChannels = (app: App) => ({
  "log:save": () => saveLog(app),
  "shell:reveal": (path) => app.shell.desktop.showFile(asText(path)),
}) satisfies Partial<Handlers>;
