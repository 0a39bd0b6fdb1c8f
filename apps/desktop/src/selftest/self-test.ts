import type { App } from "../app";
import { createFrame, type Frame } from "./frame";
import type { Group } from "./group";
import { adjustments } from "./groups/adjustments";
import { board } from "./groups/board";
import { cards } from "./groups/cards";
import { clipboard } from "./groups/clipboard";
import { corners } from "./groups/corners";
import { cutting } from "./groups/cutting";
import { drawings } from "./groups/drawings";
import { editing } from "./groups/editing";
import { edits } from "./groups/edits";
import { exportSheet } from "./groups/export-sheet";
import { film } from "./groups/film";
import { fonts } from "./groups/fonts";
import { glyphs } from "./groups/glyphs";
import { layerStyles } from "./groups/layer-styles";
import { layers } from "./groups/layers";
import { lettering } from "./groups/lettering";
import { library } from "./groups/library";
import { looks } from "./groups/looks";
import { masks } from "./groups/masks";
import { motion } from "./groups/motion";
import { movingTemplate } from "./groups/moving-template";
import { newDesign } from "./groups/new-design";
import { pages } from "./groups/pages";
import { panels } from "./groups/panels";
import { patterns } from "./groups/patterns";
import { pictureLibrary } from "./groups/picture-library";
import { pictures } from "./groups/pictures";
import { printing } from "./groups/printing";
import { rasters } from "./groups/rasters";
import { recording } from "./groups/recording";
import { recovery } from "./groups/recovery";
import { settings } from "./groups/settings";
import { several } from "./groups/several";
import { shopImport } from "./groups/shop-import";
import { shortcuts } from "./groups/shortcuts";
import { sidebar } from "./groups/sidebar";
import { storedFiles } from "./groups/stored-files";
import { strokes } from "./groups/strokes";
import { textShapes } from "./groups/text-shapes";

/** In the order of a run in one piece; `npm test` runs them side by side. */
const GROUPS: Record<string, Group> = {
  library,
  editing,
  pages,
  clipboard,
  edits,
  several,
  lettering,
  "text-shapes": textShapes,
  fonts,
  layers,
  sidebar,
  "picture-library": pictureLibrary,
  panels,
  shortcuts,
  settings,
  printing,
  cutting,
  rasters,
  film,
  "new-design": newDesign,
  recovery,
  "moving-template": movingTemplate,
  "shop-import": shopImport,
  board,
  cards,
  drawings,
  "export-sheet": exportSheet,
  pictures,
  "stored-files": storedFiles,
  motion,
  adjustments,
  masks,
  patterns,
  corners,
  looks,
  recording,
  strokes,
  "layer-styles": layerStyles,
  glyphs,
};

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
    const lines = frame.results.map((line) => line.slice("PASS  ".length));
    // A label may hold a dash itself.
    const ran = (label: string) => lines.some((line) => line === label || line.startsWith(`${label} — `));
    for (const label of checks) if (!ran(label)) frame.missing(label, "did not run");
  }
}
