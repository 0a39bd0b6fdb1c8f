import { constants } from "node:fs";
import { access, open, rename, rm, writeFile } from "node:fs/promises";
import { dirname, join } from "node:path";

let count = 0;

/** Lets `write` fill a file beside the target and moves it there: a failure leaves the older file as it was. */
export async function replaceFile(target: string, write: (file: string) => Promise<unknown>): Promise<void> {
  const unfinished = besides(target);
  try {
    await refuseProtected(target);
    await write(unfinished);
    await settle(unfinished);
    await rename(unfinished, target);
  } catch (error) {
    // The system may not say where it could write no more.
    throw Object.assign(error as Error, { path: target });
  } finally {
    await rm(unfinished, { force: true });
  }
}

/** Fails as `replaceFile` would, before there is anything to write. */
export async function tryReplacing(target: string): Promise<void> {
  await refuseProtected(target);
  const trial = besides(target);
  await writeFile(trial, "");
  await rm(trial, { force: true });
}

/** A name of its own: the target's may be as long as the system takes. */
const besides = (target: string) => join(dirname(target), `.${process.pid}-${(count += 1)}-${Date.now().toString(36)}.part`);

/** Moving a file there would pass over the protection that its owner gave it. */
async function refuseProtected(target: string): Promise<void> {
  await access(target, constants.W_OK).catch((reason: NodeJS.ErrnoException) => {
    if (reason.code !== "ENOENT") throw reason;
  });
}

/** Full disks and network folders may tell only now that bytes were lost. Some of those folders open no file for reading and writing at once. */
async function settle(file: string): Promise<void> {
  const written = await open(file, "r");
  try {
    await written.sync();
  } finally {
    await written.close();
  }
}
