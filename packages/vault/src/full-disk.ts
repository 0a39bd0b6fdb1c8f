import { randomBytes } from "node:crypto";
import { lstatSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";

export const isDiskFull = (error: unknown): boolean => ["ENOSPC", "SQLITE_FULL", "SQLITE_IOERR_SHMSIZE"].includes((error as NodeJS.ErrnoException | null)?.code ?? "");

/** Many times what the database writes while it opens, or while a design is deleted. */
const SPARE_BYTES = 2 ** 20;

/**
 * For opening a library and for deleting, which is how people make room on a full disk: there, a file that holds nothing
 * gives way, and the work is tried again.
 */
export function withSpareRoom<Answer>(root: string, work: () => Answer): Answer {
  const spare = join(root, "spare-room");
  try {
    return work();
  } catch (error) {
    if (!isDiskFull(error)) throw error;
    rmSync(spare, { force: true });
    return work();
  } finally {
    keep(spare);
  }
}

function keep(spare: string): void {
  try {
    if (lstatSync(spare, { throwIfNoEntry: false })?.size === SPARE_BYTES) return;
    // In a library that somebody else wrote, it may be a link to a file of yours.
    rmSync(spare, { force: true });
    writeFileSync(spare, randomBytes(SPARE_BYTES), { flag: "wx" });
  } catch {
    // On a full disk it takes what there is.
  }
}
