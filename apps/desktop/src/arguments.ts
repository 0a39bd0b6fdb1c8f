import { join, resolve } from "node:path";

/** Unattended runs; the first one given runs, whatever order they were given in. */
const MODES = ["smoke", "perf", "probe", "sheet", "press"] as const;
export type Mode = (typeof MODES)[number];

export interface LaunchOptions {
  mode: Mode | null;
  selfTest: boolean;
  /** One group of the self-test, to run it alone. */
  selfTestGroup: string | null;
  /** Copies every console line into this file. */
  smokeLog: string | null;
  /** All of them, for the options of one mode alone. */
  args: string[];
}

export function launchOptions(args: string[]): LaunchOptions {
  return {
    mode: MODES.find((mode) => args.includes(`--${mode}`)) ?? null,
    selfTest: args.includes("--selftest"),
    selfTestGroup: valueOf(args, "--selftest-group=") || null,
    smokeLog: valueOf(args, "--smoke-log=") || null,
    args,
  };
}

/** A plain first argument names the library only while developing: an installed app may be started with files. */
export function libraryFolder(args: string[], { packaged, userData }: { packaged: boolean; userData: string }): string {
  const named = valueOf(args, "--vault=");
  if (named !== undefined) return resolve(named);
  const plain = packaged ? undefined : args[0];
  if (plain !== undefined && !plain.startsWith("--")) return resolve(plain);
  return join(userData, "vault");
}

export const valuesOf = (args: string[], flag: string) => args.filter((arg) => arg.startsWith(flag)).map((arg) => arg.slice(flag.length));
export const valueOf = (args: string[], flag: string) => valuesOf(args, flag)[0];
