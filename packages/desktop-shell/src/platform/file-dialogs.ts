import { homedir } from "node:os";
import type { FileFilter } from "../types";
import { activeWindow, raiseWindowOf } from "./active-window";
import { isInstalled, run } from "./programs";

export interface FileQuestion {
  save: boolean;
  title?: string;
  filters?: FileFilter[];
  multiple?: boolean;
  defaultPath?: string;
}

interface DialogProgram {
  args(question: FileQuestion, owner: string | null): string[];
  env?: Record<string, string>;
  /** Exit codes that mean that the person has chosen nothing. */
  cancelled: number[];
  paths(output: string): string[];
}

/** By way of X where there is one: on Wayland, nothing brings a dialog back that lies behind the app. Either program may draw by GTK or by Qt. */
const ON_X = { GDK_BACKEND: "x11,*", QT_QPA_PLATFORM: "xcb;wayland" };

/** The first that is installed asks. */
const PROGRAMS: Record<string, DialogProgram> = {
  zenity: {
    args: ({ save, title = "", filters = [], multiple, defaultPath }, owner) => [
      "--file-selection", `--title=${title}`,
      ...(save ? ["--save", "--confirm-overwrite"] : []),
      // No path holds two slashes in a row.
      ...(multiple ? ["--multiple", "--separator=//"] : []),
      ...(defaultPath ? [`--filename=${defaultPath}`] : []),
      ...filters.map(({ name, extensions }) => `--file-filter=${name} | ${patterns(extensions)}`),
      ...(owner ? [`--attach=${owner}`, "--modal"] : []),
    ],
    // By itself it ends with 1 for a missing display, too.
    env: { ZENITY_CANCEL: "101", ZENITY_ESC: "101" },
    cancelled: [101],
    paths: (output) => output.split(/\/\/(?=\/)/),
  },
  kdialog: {
    args: ({ save, title = "", filters = [], multiple, defaultPath }, owner) => [
      ...(owner ? ["--attach", owner] : []),
      "--title", title,
      ...(multiple ? ["--multiple", "--separate-output"] : []),
      save ? "--getsavefilename" : "--getopenfilename", defaultPath ?? ".",
      filters.map(({ name, extensions }) => `${name} (${patterns(extensions)})`).join("\n"),
    ],
    cancelled: [1],
    paths: (output) => output.split("\n"),
  },
};

const patterns = (extensions: string[]) => extensions.flatMap((extension) => (extension === "*" ? "*" : [`*.${extension}`, `*.${extension.toUpperCase()}`])).join(" ");

/** Null when the person chose nothing; a dialog that couldn't be shown rejects. `onStarted` is told how to bring it forward. */
export async function askForFiles(question: FileQuestion, signal: AbortSignal, onStarted?: (raise: () => void) => void): Promise<string[] | null> {
  const program = Object.keys(PROGRAMS).find(isInstalled);
  if (!program) throw new Error("File dialogs need zenity or kdialog. Install one of these packages.");
  const { args, env, cancelled, paths } = PROGRAMS[program]!;
  const { code, output, errors } = await run(program, args(question, await activeWindow()), {
    env: { ...ON_X, ...env },
    // Where the dialog begins if there is no such folder as the proposed one.
    cwd: homedir(),
    signal,
    onStarted: (pid) => onStarted?.(() => raiseWindowOf(pid)),
  });
  if (code !== null && cancelled.includes(code)) return null;
  const text = output.replace(/\n$/, "");
  if (code !== 0 || !text) throw new Error(`The file dialog could not be shown. ${errors.trim().split("\n").at(-1)}`.trim());
  return paths(text);
}
