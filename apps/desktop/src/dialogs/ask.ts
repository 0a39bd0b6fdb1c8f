import type { MessageBoxOptions } from "@wenucraft/desktop-shell";
import type { App } from "../app";
import { answerTo } from "./answer-to";

/** Asks over the main window. Without a window nobody was asked: that never counts as an answer. */
export async function ask(app: App, question: MessageBoxOptions): Promise<number> {
  if (!app.mainWindow) throw new Error("The window has closed.");
  return answerTo(app, app.mainWindow.messageBox(question));
}
