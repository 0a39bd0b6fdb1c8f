import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { ShellWindow } from "@wenucraft/desktop-shell";
import type { App } from "../app";
import { benchOut } from "../page-driver/bench-out";
import { type InPage, pageCall } from "../page-driver/page-tools";
import { Ledger } from "./ledger";

/** What the groups of checks hand on to each other. */
export interface RunState {
  /** The design that the run edits. */
  designId: string;
  /** Objects on its first page when it was opened. */
  baseCount: number;
  addedTextId: string;
}

/** What a group of checks works with. */
export interface Frame<Label extends string = string> {
  app: App;
  win: ShellWindow;
  state: RunState;
  results: string[];
  ledger: Ledger;
  /** Records a line under one of the group's labels and answers `ok`, so that a group can branch on it. */
  check(label: Label, ok: unknown, detail?: string): boolean;
  /** Records what the run can't do without: a line that is there only when it fails. */
  missing(what: string, detail: string): void;
  /** Evaluates an expression in the editor page; rejects with the page's own message. */
  evalPage<T>(expression: string): Promise<T>;
  /** The same for a function. */
  scene: InPage;
  /** Saves a picture of the window beside the app's sources. */
  capture(name: string): Promise<void>;
}

export function createFrame(app: App, win: ShellWindow): Frame {
  const results: string[] = [];
  const ledger = new Ledger();
  const countObjects = () =>
    win.evaluate<number | null>("globalThis.orvaneCanvas ? globalThis.orvaneCanvas.getObjects().length : null").catch(() => null);

  async function evaluate<T>(expression: string, where: string): Promise<T> {
    const answer = await win.evaluate<{ v: T } | { e: string }>(
      `(async () => { try { return { v: await (${expression}) }; } catch (error) { return { e: String(error?.message ?? error) }; } })()`,
    );
    if ("e" in answer) throw new Error(answer.e);
    ledger.read(where, await countObjects());
    return answer.v;
  }

  const record = (ok: unknown, label: string, detail: string) => void results.push(`${ok ? "PASS" : "FAIL"}  ${label}${detail && ` — ${detail}`}`);

  return {
    app,
    win,
    results,
    ledger,
    state: { designId: "", baseCount: 0, addedTextId: "" },
    check(label, ok, detail = "") {
      record(ok, label, detail);
      return Boolean(ok);
    },
    missing: (what, detail) => record(false, what, detail),
    evalPage: (expression) => evaluate(expression, callingLine()),
    scene: (work, ...args) => evaluate(pageCall(work, args), callingLine()),
    async capture(name) {
      writeFileSync(join(benchOut(app), name), await win.capture());
    },
  };
}

/** The statement of a group that asked, as long as the build says where it came from. */
function callingLine(): string {
  const frame = new Error().stack?.split("\n").find((line) => line.includes("/selftest/groups/"));
  return `line ${/:(\d+):\d+\)?$/.exec(frame ?? "")?.[1] ?? "?"}`;
}
