import { spawn } from "node:child_process";
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";

export const isInstalled = (program: string) => (process.env["PATH"] ?? "").split(delimiter).some((folder) => existsSync(join(folder, program)));

export interface Ended {
  /** Null when it was stopped from outside. */
  code: number | null;
  output: string;
  errors: string;
}

interface RunOptions {
  /** Beside those of the app. */
  env?: Record<string, string>;
  cwd?: string;
  signal?: AbortSignal;
  onStarted?: (pid: number) => void;
}

/** Runs a program of the system to its end; rejects when it can't be started. */
export function run(program: string, args: string[], { env, cwd, signal, onStarted }: RunOptions = {}): Promise<Ended> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, { env: { ...process.env, ...env }, cwd, signal, stdio: ["ignore", "pipe", "pipe"] });
    if (child.pid !== undefined) onStarted?.(child.pid);
    const ended: Ended = { code: null, output: "", errors: "" };
    child.stdout.setEncoding("utf8").on("data", (text: string) => (ended.output += text));
    child.stderr.setEncoding("utf8").on("data", (text: string) => (ended.errors += text));
    child.once("error", reject);
    child.once("close", (code) => resolve({ ...ended, code }));
  });
}
