import { existsSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { mirrorConsole, previousLog, startLog } from "./log";

const MiB = 1048576;
let folder: string;
let file: string;
let stop: () => void;

beforeEach(() => {
  for (const method of ["log", "warn", "error"] as const) vi.spyOn(console, method).mockImplementation(() => {});
  folder = mkdtempSync(join(tmpdir(), "wenu-log-"));
  file = join(folder, "logs", "app.log");
  stop = startLog(file);
});
afterEach(() => {
  stop();
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

const lines = () => readFileSync(file, "utf8").split("\n").slice(0, -1);

test("a line holds its time, its level and every argument; what can't be written is lost without harm", () => {
  const circular: Record<string, unknown> = {};
  circular["self"] = circular;
  console.log("text", 7, null, undefined, { a: [1] });
  console.warn(new Error("boom"));
  console.error(circular);
  const [first, second] = lines();
  expect(first).toMatch(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z LOG text 7 null {2}\{"a":\[1\]\}$/);
  expect(second).toMatch(/WARN Error: boom$/);
  expect(readFileSync(file, "utf8")).not.toContain("ERROR");
});

test("an error that nobody caught is logged and the process runs on", () => {
  const [crashed] = process.listeners("unhandledRejection").slice(-1);
  crashed?.("only a text", Promise.resolve());
  expect(lines().at(-1)).toMatch(/CRASH only a text$/);
});

test("a log over 2 MiB makes room by the next line, and only one older file is kept", () => {
  writeFileSync(file, "a".repeat(2 * MiB));
  console.log("one more");
  expect(existsSync(previousLog(file))).toBe(false);
  console.log("next");
  expect(readFileSync(previousLog(file), "utf8")).toMatch(/^a+.*one more\n$/);
  expect(lines()).toHaveLength(1);

  writeFileSync(file, "b".repeat(2 * MiB + 1));
  console.log("again");
  expect(readFileSync(previousLog(file), "utf8")).toMatch(/^b+$/);
});

test("the log is no link to another file", () => {
  const letter = join(folder, "letter.txt");
  writeFileSync(letter, "Dear Ana");
  stop();
  symlinkSync(letter, file);
  stop = startLog(file);
  console.log("one more");
  expect([lines().length, readFileSync(letter, "utf8")]).toEqual([1, "Dear Ana"]);
});

test("an unattended run gets the bare lines in a file of its own, and the log keeps them too", () => {
  const copy = join(folder, "smoke.txt");
  writeFileSync(copy, "old");
  const undo = mirrorConsole(copy);
  console.log("PASS", 3);
  undo();
  console.log("later");
  expect(readFileSync(copy, "utf8")).toBe("PASS 3\n");
  expect(lines().map((line) => line.slice(25))).toEqual(["LOG PASS 3", "LOG later"]);
});
