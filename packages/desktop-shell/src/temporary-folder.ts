import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** The browser puts a socket into it, whose whole path may have 107 characters. */
const LONGEST = 60;

/** A folder of this process. Those that this person's killed processes left behind go first. */
export function temporaryFolder(name: string): string {
  const own = `${name}-${process.pid}-`;
  const place = join(tmpdir(), own).length + 6 > LONGEST ? "/tmp" : tmpdir();
  for (const entry of readdirSync(place)) {
    const owner = entry.startsWith(`${name}-`) && /^-(\d+)-\w{6}$/.exec(entry.slice(name.length))?.[1];
    if (owner && !isRunning(Number(owner))) removeIfAllowed(join(place, entry));
  }
  return mkdtempSync(join(place, own));
}

function removeIfAllowed(folder: string): void {
  try {
    rmSync(folder, { recursive: true, force: true });
  } catch {
    // It is another account's.
  }
}

function isRunning(pid: number): boolean {
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    // Another person's process may not be signalled.
    return (error as NodeJS.ErrnoException).code === "EPERM";
  }
}
