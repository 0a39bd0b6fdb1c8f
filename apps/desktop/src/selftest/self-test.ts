import type { App } from "../app";
import { createFrame, type Frame } from "./frame";
import type { Group } from "./group";
import { clipboard } from "./groups/clipboard";
import { editing } from "./groups/editing";
import { edits } from "./groups/edits";
import { layers } from "./groups/layers";
import { lettering } from "./groups/lettering";
import { library } from "./groups/library";
import { pages } from "./groups/pages";
import { several } from "./groups/several";

/** In the order of a run in one piece; `npm test` runs them side by side. */
const GROUPS: Record<string, Group> = { library, editing, pages, clipboard, edits, several, lettering, layers };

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
  const groups = Object.entries(GROUPS).filter(([name]) => !only || name === only);
  if (groups.length === 0) throw new Error(`there is no group “${only}”`);
  for (const [index, [, group]] of groups.entries()) {
    if (index > 0) await frame.win.reload();
    await runGroup(frame, group);
  }
}

async function runGroup(frame: Frame, { checks, prepare, run }: Group): Promise<void> {
  try {
    await prepare?.(frame);
    await run(frame);
  } finally {
    const ran = new Set(frame.results.map(labelOf));
    for (const label of checks) if (!ran.has(label)) frame.missing(label, "did not run");
  }
}

const labelOf = (line: string) => line.slice("PASS  ".length).split(" — ")[0]!;
