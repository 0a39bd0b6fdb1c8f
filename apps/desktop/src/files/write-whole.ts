import { mkdirSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

/** The file holds all of the text or what it held before, also when the app ends meanwhile or the disk is full. */
export function writeWhole(file: string, text: string): void {
  const unfinished = `${file}.tmp`;
  mkdirSync(dirname(file), { recursive: true });
  try {
    // Left by a run that was cut off, or a link that somebody else made: it is never written through.
    rmSync(unfinished, { force: true });
    writeFileSync(unfinished, text, { flag: "wx" });
    renameSync(unfinished, file);
  } catch (error) {
    rmSync(unfinished, { force: true });
    throw error;
  }
}
