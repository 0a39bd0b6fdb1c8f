import { dirname, sep } from "node:path";
import { systemPaths } from "@wenucraft/desktop-shell";
import type { App } from "../app";
import { answerTo } from "./answer-to";

type Question = Omit<Parameters<App["shell"]["dialogs"]["open"]>[1], "defaultPath">;

/** Asks for files to take in, beginning where the last ones were found. Null when the person chose none. */
export async function askWhatToOpen(app: App, question: Question): Promise<string[] | null> {
  // With the separator at its end the folder itself is opened.
  const files = await answerTo(app, app.shell.dialogs.open(app.mainWindow, { ...question, defaultPath: `${app.lastOpenDir ?? systemPaths().home}${sep}` }));
  if (!files?.length) return null;
  app.lastOpenDir = dirname(files[0]!);
  return files;
}
