import type { App } from "../app";
import { createFrame, type Frame } from "./frame";
import { opening, openWithAdditions } from "./groups/opening";
import { pages } from "./groups/pages";

/** One area of checks. Alone, it first brings a fresh library to the state that the group before it leaves. */
interface Group {
  name: string;
  prepare?: (frame: Frame) => Promise<void>;
  run: (frame: Frame) => Promise<void>;
}

const GROUPS: Group[] = [
  { name: "opening", run: opening },
  { name: "pages", prepare: openWithAdditions, run: pages },
];

/** Drives the editor page as a person would, judges what the app does, prints a line for each check, and ends the app. */
export async function selfTest(app: App): Promise<void> {
  const frame = createFrame(app, app.mainWindow!);
  const { results } = frame;
  try {
    await runGroups(frame, app.launch.selfTestGroup);
  } catch (error) {
    results.push(`FAIL  selftest threw — ${(error as Error).message}`);
  }
  const verdict = results.length > 0 && results.every((line) => line.startsWith("PASS"));
  console.log(["", "=== SELF TEST ===", ...results.map((line) => `  ${line}`)].join("\n"));
  console.log(`  network requests blocked: ${app.blockedRequests}`);
  console.log(`RESULT: ${verdict ? "PASS" : "FAIL"}`);
  await app.end(0);
}

async function runGroups(frame: Frame, only: string | null): Promise<void> {
  const groups = GROUPS.filter(({ name }) => !only || name === only);
  if (groups.length === 0) throw new Error(`there is no group “${only}”`);
  if (only) await groups[0]!.prepare?.(frame);
  for (const { run } of groups) await run(frame);
}
