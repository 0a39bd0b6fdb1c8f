/*
 * Takes two figures of the main process on one headless app: opening a large design, as a ratio to
 * bare file work, and keeping unsaved work, in milliseconds. The first is synchronous and has
 * ended before the second begins, so they don't disturb each other. Both put their own design into
 * the app's vault, which has to stay open until the second has been awaited.
 */
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { monitorEventLoopDelay, performance } from "node:perf_hooks";
import { REQUEST_CHANNELS } from "@wenucraft/bridge";
import { createShell } from "@wenucraft/desktop-shell";
import { resolveDesign } from "../src/page-form/resolve-design";
import { documentOf, image, label, packageOf, picture, pictureRef } from "../tests/designs";
import { type HeadlessApp, headlessApp } from "../tests/headless";

export async function bench() {
  const run = headlessApp();
  try {
    return [opening(run), await keeping(run)];
  } finally {
    run.close();
  }
}

function opening({ vault }: HeadlessApp) {
  const pictures = Array.from({ length: 200 }, (_, number) => picture(number));
  // Page 3 takes pictures 30 to 39, so the 20 pages use each of the 200 pictures once. With 20
  // texts beside them, a page holds 30 elements.
  const pages = Array.from({ length: 20 }, (_, page) => [
    ...pictures.slice(page * 10, page * 10 + 10).map((bytes) => ({ ...SAVED, ...image(pictureRef(bytes)) })),
    ...guests(20, `table ${page}`).map((text) => ({ ...SAVED, ...text })),
  ]);
  vault.importPackage(packageOf("wenu_seating", documentOf("Seating plan", pages), Object.fromEntries(pictures.map((bytes) => [pictureRef(bytes), bytes]))));
  const file = join(vault.root, "designs/wenu_seating/document.json");
  // Turned into paths before the clock starts, so the plain side pays just for parsing and for
  // asking whether the files exist.
  const files = pictures.map((bytes) => vault.resolve(pictureRef(bytes))!);
  const times = { read: [] as number[], open: [] as number[] };
  for (let round = 0; round < 200; round += 1) {
    // Both ask the disk for each picture: how fast that answers differs from machine to machine, and from run to run.
    times.read.push(timeOf(() => [JSON.parse(readFileSync(file, "utf8")), files.every((picture) => existsSync(picture))]));
    // Taken in the same round as the plain reading, so that a slow spell of the machine falls on
    // both lists.
    times.open.push(timeOf(() => resolveDesign(vault, "wenu_seating")));
  }
  const name = "opening a design of 20 pages and 200 pictures, against parsing its document and looking for their files";
  return { name, ratio: middle(times.open) / middle(times.read), limit: 1.6 };
}

/** From a real page, so that taking the request in counts as well. */
async function keeping({ vault, folder, request }: HeadlessApp) {
  // 20 pages of 600 texts make 12,000 elements.
  const document = documentOf("Guests", Array.from({ length: 20 }, (_, page) => guests(600, `page ${page}`)));
  const megabytes = JSON.stringify(document).length / 1e6;
  // Keeps the figure true to its name: should the elements shrink, the run stops rather than meet
  // the limit with less work.
  if (megabytes < 2) throw new Error(`The document should have 2 MB, not ${megabytes}`);
  vault.importPackage(packageOf("wenu_guests", document));
  const shell = await createShell({ appId: "wenubench", appName: "", version: "", userDataDir: folder });
  try {
    const window = await shell.createWindow({
      visible: false, width: 800, height: 600,
      bridge: { global: "wenu", methods: REQUEST_CHANNELS, events: {}, handle: (channel, args) => request(channel as "recovery:write", ...args) },
    });
    await window.loadHtml("");
    // The design stays in the page, so every later call has to send it over the bridge again.
    // `void` keeps it from coming back as the result of this evaluation.
    await window.evaluate(`wenu.loadDesign("wenu_guests").then((design) => void (globalThis.design = design))`);
    // Samples about once a millisecond but reports nanoseconds, hence the division by 1e6 below.
    const blocked = monitorEventLoopDelay({ resolution: 1 });
    const longest: number[] = [];
    for (let round = 0; round < 21; round += 1) {
      // Without the reset, the longest wait of an earlier round would carry over into this one.
      blocked.reset();
      blocked.enable();
      // A write that didn't happen would give a pleasantly short wait, so it ends the run.
      if (!(await window.evaluate(`wenu.writeRecovery("wenu_guests", design)`))) throw new Error("Nothing was written.");
      blocked.disable();
      longest.push(blocked.max / 1e6);
    }
    // Of the rounds the middle one: other programs hold a process up, too.
    return { name: "the longest wait of the main process while 2 MB of unsaved work are kept", value: middle(longest), limit: 50, unit: "ms" };
  } finally {
    await shell.dispose();
  }
}

/** What the editor writes with every element. */
const SAVED = {
  version: "5.3.0", originX: "left", originY: "top", angle: 0, opacity: 1, visible: true, fontWeight: "normal", fontStyle: "normal",
  textAlign: "center", charSpacing: 0, lineHeight: 1.16, perPixelTargetFind: true, zunSelectionControl: "turn_off_middle_point", zunStyles: { color: "#3f5246" },
};

const guests = (count: number, where: string) => Array.from({ length: count }, (_, number) => label(`Guest ${number}, ${where}`));

/**
 * For synchronous work only: a promise that `work` returned would not be awaited, and its time
 * would be missing.
 */
function timeOf(work: () => unknown): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

/**
 * Sorts the given list in place. Of 21 values it takes index 10; of an even count the upper of the
 * two in the middle, so index 100 of 200.
 */
const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!;
