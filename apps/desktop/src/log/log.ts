import { appendFileSync, lstatSync, mkdirSync, renameSync, rmSync, statSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

const MAX_BYTES = 2 * 1024 * 1024;
const LEVELS = { log: "LOG", warn: "WARN", error: "ERROR" } as const;
type Method = keyof typeof LEVELS;

/**
 * From here on every console line is also written to the log file, and so is every error that nobody caught:
 * the app runs on after one. Answers a function that undoes it.
 */
export function startLog(file: string): () => void {
  mkdirSync(dirname(file), { recursive: true });
  // In a library that somebody else wrote, lines would go to a file of yours.
  if (lstatSync(file, { throwIfNoEntry: false })?.isSymbolicLink()) rmSync(file);
  const write = (level: string, args: unknown[]) => appendLine(file, level, args);
  const restoreConsole = onConsole((method, args, print) => {
    print();
    write(LEVELS[method], args);
  });
  const crashed = (error: unknown) => write("CRASH", [error]);
  process.on("uncaughtException", crashed);
  process.on("unhandledRejection", crashed);
  return () => {
    restoreConsole();
    process.off("uncaughtException", crashed);
    process.off("unhandledRejection", crashed);
  };
}

/** Copies console lines, bare, into a file that an unattended run reads. Answers a function that undoes it. */
export function mirrorConsole(file: string): () => void {
  const write = (how: typeof appendFileSync, text: string) => {
    try {
      how(file, text);
    } catch {
      // The run matters more than the copy of what it says.
    }
  };
  const append = (text: string) => write(appendFileSync, `${text}\n`);
  write(writeFileSync, "");
  const restoreConsole = onConsole((_method, args, print) => {
    append(args.map((value) => stackOf(value) ?? String(value)).join(" "));
    print();
  });
  const uncaught = (error: unknown) => append(`uncaught: ${stackOf(error) ?? String(error)}`);
  process.on("uncaughtException", uncaught);
  return () => {
    restoreConsole();
    process.off("uncaughtException", uncaught);
  };
}

function onConsole(listen: (method: Method, args: unknown[], print: () => void) => void): () => void {
  const before = { log: console.log, warn: console.warn, error: console.error };
  for (const method of Object.keys(LEVELS) as Method[]) {
    console[method] = (...args: unknown[]) => listen(method, args, () => before[method](...args));
  }
  return () => void Object.assign(console, before);
}

/** One whole line at once, so that a crash loses none. What can't be written is lost without a word. */
function appendLine(file: string, level: string, args: unknown[]): void {
  try {
    if ((statSync(file, { throwIfNoEntry: false })?.size ?? 0) > MAX_BYTES) renameSync(file, previousLog(file));
    appendFileSync(file, `${new Date().toISOString()} ${level} ${args.map(asText).join(" ")}\n`);
  } catch {
    // A log that can't be written must not stop the work that it tells of.
  }
}

export const previousLog = (file: string) => `${file}.1`;

const asText = (value: unknown) => (typeof value === "string" ? value : stackOf(value) ?? JSON.stringify(value));

const stackOf = (value: unknown) => (value as { stack?: string } | null | undefined)?.stack;
