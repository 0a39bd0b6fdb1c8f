import { setTimeout as after } from "node:timers/promises";
import { sizeSvg } from "@wenucraft/canvas-engine/size-svg";
import type { Shell, ShellWindow } from "@wenucraft/desktop-shell";
import { WaitingWindow } from "../waiting-window";
import { isEndless } from "./endless-drawing";

/** Time that the processor works: on a busy computer, healthy drawings wait for their turn longer than they take. */
const PATIENCE_MS = 10_000;
const PATIENCE_FOR_MIB_MS = 500;
const STEP_MS = 1000;
/** After so many times as long it's over, whatever the processor did. */
const LONGEST_WAIT = 6;
/** After so many, those that are left aren't waited for. */
const MOST_HANGING = 3;
const MOST_WINDOWS = 4;
/** Drawings that are dropped together come one by one. */
const waiting = new WaitingWindow(10_000);

/** Small drawings are enlarged on pages; large ones are shown at the size of a screen. */
const DRAW = `async (source) => {
  const drawing = new Image();
  const isThere = await new Promise((settle) => {
    drawing.onload = () => settle(true);
    drawing.onerror = () => settle(false);
    drawing.src = source;
  });
  // One that is broken is refused by the page that loads it.
  if (!isThere) return;
  const { naturalWidth: width, naturalHeight: height } = drawing;
  const longest = Math.max(width, height, 1);
  const scale = Math.min(Math.max(longest, 1000), 2000) / longest;
  const canvas = new OffscreenCanvas(Math.ceil(width * scale) || 1, Math.ceil(height * scale) || 1);
  // Drawn in the window's own process: in the graphics unit's, one that hangs would hold up every other window.
  canvas.getContext("2d", { willReadFrequently: true }).drawImage(drawing, 0, 0, canvas.width, canvas.height);
  // Until somebody wants the picture, nothing is drawn.
  canvas.transferToImageBitmap().close();
}`;

/**
 * Draws each drawing among these files once, in windows that nobody sees. Answers the names of those that hang: a page of the
 * app that showed one would never answer again.
 */
export async function hangingDrawings(shell: Shell, files: ReadonlyMap<string, Uint8Array>): Promise<string[]> {
  const drawings = [...files].filter(([name]) => /\.svg$/i.test(name));
  const hanging: string[] = [];
  let waitedFor = 0;
  const left = drawings.values();
  const tryOthers = async () => {
    let window: ShellWindow | null = null;
    try {
      for (const [name, svg] of left) {
        if (waitedFor < MOST_HANGING && !isEndless(svg)) {
          window ??= (await waiting.take(shell)) ?? (await openWindow(shell));
          if (await isDrawn(window, svg)) continue;
          waitedFor += 1;
          await window.destroy();
          window = null;
        }
        hanging.push(name);
      }
    } finally {
      if (window) await waiting.keep(shell, window);
    }
  };
  await Promise.all(Array.from({ length: Math.min(MOST_WINDOWS, drawings.length) }, tryOthers));
  return hanging;
}

/** While drawings are being carried here there is time to open the first window. */
export const expectDrawings = (shell: Shell): void => waiting.prepare(shell, () => openWindow(shell));

const openWindow = (shell: Shell) => shell.createWindow({ visible: false, width: 1, height: 1 });

async function isDrawn(window: ShellWindow, svg: Uint8Array): Promise<boolean> {
  let hasCrashed = false;
  const stopListening = window.onCrashed(() => (hasCrashed = true));
  // As pages load it.
  const sized = sizeSvg(Buffer.from(svg).toString());
  const source = `data:image/svg+xml;base64,${Buffer.from(sized?.changed ? sized.text : svg).toString("base64")}`;
  const patience = PATIENCE_MS + (svg.length / 1048576) * PATIENCE_FOR_MIB_MS;
  try {
    const worked = await window.processorClock();
    return await isDoneIn(patience, worked, window.evaluate(`(${DRAW})("${source}")`));
  } catch (error) {
    // The browser ends with the app, which says nothing of the drawing.
    if (window.closed || !hasCrashed) throw error;
    return false;
  } finally {
    stopListening();
  }
}

/** Whether the drawing is there before the processor has worked on it for so many milliseconds. */
async function isDoneIn(patience: number, worked: () => Promise<number>, drawing: Promise<unknown>): Promise<boolean> {
  const done = drawing.then(() => true);
  const end = performance.now() + patience * LONGEST_WAIT;
  do {
    if (await Promise.race([done, after(STEP_MS, false, { ref: false })])) return true;
  } while ((await worked()) < patience && performance.now() < end);
  return false;
}
