import { existsSync } from "node:fs";
import { basename, extname, join } from "node:path";
import { systemPaths } from "@wenucraft/desktop-shell";
import type { App } from "../app";
import { answerTo } from "./answer-to";
import { ask } from "./ask";

export interface SaveQuestion {
  title: string;
  button?: string;
  /** What the file is called unless the person says otherwise, without its extension. */
  name: string;
  extension: string;
  /** The word for this kind of file. */
  label: string;
  /** Where the dialog begins; the downloads folder when left out. */
  folder?: string | null;
  /** Every file that will be written for the chosen one; only that one when left out. */
  writes?: (target: string) => string[];
}

/** Asks for the file to write. Nothing that exists is replaced unless the person has agreed to it. */
export async function askWhereToSave(app: App, question: SaveQuestion): Promise<string | null> {
  const { title, button, name, extension, label, folder, writes = (target: string) => [target] } = question;
  const chosen = await answerTo(app, app.shell.dialogs.save(app.mainWindow, {
    title,
    button,
    defaultPath: join(folder ?? systemPaths().downloads, `${name}.${extension}`),
    filters: [{ name: label, extensions: [extension] }],
  }));
  if (!chosen) return null;
  const target = extname(chosen).toLowerCase() === `.${extension}` ? chosen : `${chosen}.${extension}`;
  // The dialog has asked about the chosen file itself.
  const others = writes(target).filter((file) => file !== chosen && existsSync(file));
  return others.length === 0 || await mayReplace(app, others) ? target : null;
}

async function mayReplace(app: App, files: string[]): Promise<boolean> {
  const names = files.map((file) => `“${basename(file)}”`);
  const answer = await ask(app, {
    kind: "warning",
    title: "Replace files",
    message: names.length === 1 ? `Replace ${names[0]}?` : `Replace ${names.length} files?`,
    detail: names.length === 1
      ? "A file of this name is already in the folder."
      : `The folder already holds ${names.slice(0, 5).join(", ")}${names.length > 5 ? " and others" : ""}.`,
    buttons: ["Cancel", "Replace"],
    defaultButton: 0,
    cancelButton: 0,
  });
  return answer === 1;
}
