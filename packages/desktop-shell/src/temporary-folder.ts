import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** A folder of this process. Those that killed processes left behind go first. */
export function temporaryFolder(name: string): string {
  for (const entry of readdirSync(tmpdir())) {
    const owner = entry.startsWith(`${name}-`) && /^-(\d+)-\w{6}$/.exec(entry.slice(name.length))?.[1];
    if (owner && !isRunning(Number(owner))) rmSync(join(tmpdir(), entry), { recursive: true, force: true });
  }
  return mkdtempSync(join(tmpdir(), `${name}-${process.pid}-`));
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
