import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** The browser puts a socket into it, whose whole path may have 107 characters. */
const LONGEST = 60;

/** A folder of this process. Those that killed processes left behind go first. */
export function temporaryFolder(name: string): string {
  const own = `${name}-${process.pid}-`;
  const place = join(tmpdir(), own).length + 6 > LONGEST ? "/tmp" : tmpdir();
  for (const entry of readdirSync(place)) {
    const owner = entry.startsWith(`${name}-`) && /^-(\d+)-\w{6}$/.exec(entry.slice(name.length))?.[1];
    if (owner && !isRunning(Number(owner))) rmSync(join(place, entry), { recursive: true, force: true });
  }
  return mkdtempSync(join(place, own));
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
