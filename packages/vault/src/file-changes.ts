import { existsSync, lstatSync, mkdirSync, readFileSync, renameSync, rmdirSync, rmSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { requireOwnPath, staysInside } from "./foreign-paths";

/** Holds new and former files while a write is under way; it is gone at all other times. */
const FOLDER = "writing";

interface Plan {
  /** The write's name; the database holds it once its transaction has committed. */
  id: string;
  writes: { path: string; isReplacement: boolean }[];
  removals: string[];
}

/**
 * The file side of a database transaction. New content waits beside the library until all of it is written, moves into
 * place just before the commit, and the former files stay until `settle` knows how the commit ended.
 * All paths are relative to the library folder.
 */
export class FileChanges {
  private readonly writes: string[] = [];
  private readonly removals: string[] = [];

  constructor(private readonly root: string) {}

  get isEmpty(): boolean {
    return this.writes.length === 0 && this.removals.length === 0;
  }

  isWriting(path: string): boolean {
    return this.writes.includes(path);
  }

  /** With `flush` the content survives a power cut too; many files at once would take longer than all the rest. */
  write(path: string, content: Uint8Array | string, { flush = true }: { flush?: boolean } = {}): void {
    requireOwnPath(path);
    const folder = join(this.root, FOLDER);
    if (this.writes.length === 0) mkdirSync(folder);
    writeFileSync(join(folder, `new-${this.writes.length}`), content, { flush });
    this.writes.push(path);
  }

  /** Deletes a file, or a folder with all that is in it, once the transaction has committed. */
  remove(path: string): void {
    requireOwnPath(path);
    this.removals.push(path);
  }

  /** Moves everything into place; call it as the transaction's last step. */
  apply(id: string): void {
    const folder = join(this.root, FOLDER);
    const writes = this.writes.map((path) => ({ path, isReplacement: existsSync(join(this.root, path)) }));
    mkdirSync(folder, { recursive: true });
    writeFileSync(join(folder, "plan.json"), JSON.stringify({ id, writes, removals: this.removals } satisfies Plan), { flush: true });
    writes.forEach(({ path, isReplacement }, index) => {
      const target = join(this.root, path);
      if (isReplacement) renameSync(target, join(folder, `old-${index}`));
      else mkdirSync(dirname(target), { recursive: true });
      renameSync(join(folder, `new-${index}`), target);
    });
  }
}

/**
 * Ends the last write, whether it succeeded, failed or was cut off by the end of the process:
 * finishes it when `committed` names it, else puts every file back as it was.
 */
export function settle(root: string, committed: () => string | undefined): void {
  const folder = join(root, FOLDER);
  if (!existsSync(folder)) return;
  const plan = readPlan(folder);
  if (plan && plan.id === committed()) {
    for (const path of plan.removals) removeOwn(root, path);
    removeIfPossible(folder);
    return;
  }
  let isUndone = true;
  plan?.writes.forEach(({ path, isReplacement }, index) => {
    try {
      putBack(join(root, path), join(folder, `old-${index}`), isReplacement);
    } catch (error) {
      // One file that can't be put back must not keep the library shut.
      isUndone = false;
      console.warn(`vault: ${path} could not be put back: ${messageOf(error)}`);
    }
  });
  if (isUndone) rmSync(folder, { recursive: true });
  else putAside(root);
}

/** For a library that is being opened: somebody else may have left a write in it that reaches beyond its folder. */
export function ignoreForeignPlan(root: string): void {
  const plan = readPlan(join(root, FOLDER));
  if (plan === null || isOwn(root, plan)) return;
  console.warn("vault: a write that was cut off names files outside the library, and is ignored");
  putAside(root);
}

function isOwn(root: string, { writes, removals }: Plan): boolean {
  try {
    return [...writes.map(({ path }) => path), ...removals].every((path) => staysInside(root, path));
  } catch {
    return false;
  }
}

/** It may hold the only copy of a file. */
function putAside(root: string): void {
  renameSync(join(root, FOLDER), join(root, `not-put-back-${Date.now()}`));
}

/** Null when there is no whole plan: then nothing has been moved yet. */
function readPlan(folder: string): Plan | null {
  const path = join(folder, "plan.json");
  if (!existsSync(path)) return null;
  const text = readFileSync(path, "utf8");
  try {
    return JSON.parse(text) as Plan;
  } catch {
    return null;
  }
}

function putBack(target: string, former: string, isReplacement: boolean): void {
  if (existsSync(former)) renameSync(former, target);
  if (!isReplacement) removeWithFolder(target);
}

/** What can't be deleted stays behind; nothing names it any more. */
export function removeOwn(root: string, path: string): void {
  try {
    requireOwnPath(path);
    const target = join(root, path);
    const found = lstatSync(target, { throwIfNoEntry: false });
    if (!found) return;
    if (!found.isDirectory()) removeWithFolder(target);
    // In a library that somebody else wrote, a link may lead to a folder of yours.
    else if (staysInside(root, path)) rmSync(target, { recursive: true });
  } catch (error) {
    console.warn(`vault: ${path} could not be deleted: ${messageOf(error)}`);
  }
}

/** The folder goes with its last file. */
function removeWithFolder(file: string): void {
  rmSync(file, { force: true });
  try {
    rmdirSync(dirname(file));
  } catch {
    // Other files live there.
  }
}

function removeIfPossible(path: string): void {
  try {
    rmSync(path, { recursive: true, force: true });
  } catch (error) {
    console.warn(`vault: ${path} could not be deleted: ${messageOf(error)}`);
  }
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));
