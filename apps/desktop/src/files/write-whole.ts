import { closeSync, fsyncSync, mkdirSync, openSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

/** The file holds all of the text or what it held before, also when the app ends meanwhile, the disk is full or the power goes. */
export function writeWhole(file: string, text: string): void {
  const unfinished = `${file}.tmp`;
  mkdirSync(dirname(file), { recursive: true });
  try {
    // Left by a run that was cut off, or a link that somebody else made: it is never written through.
    rmSync(unfinished, { force: true });
    writeFileSync(unfinished, text, { flag: "wx", flush: true });
    renameSync(unfinished, file);
    flushNames(dirname(file));
  } catch (error) {
    rmSync(unfinished, { force: true });
    throw error;
  }
}

function flushNames(folder: string): void {
  const names = openSync(folder, "r");
  try {
    fsyncSync(names);
  } catch {
    // Not every file system can.
  } finally {
    closeSync(names);
  }
}
