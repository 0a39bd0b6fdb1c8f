import { rename, rm } from "node:fs/promises";

/** Lets `write` fill a file beside the target and moves it there: a failure leaves the older file as it was. */
export async function replaceFile(target: string, write: (file: string) => Promise<unknown>): Promise<void> {
  const unfinished = `${target}.${process.pid}-${Date.now().toString(36)}.part`;
  try {
    await write(unfinished);
    await rename(unfinished, target);
  } finally {
    await rm(unfinished, { force: true });
  }
}
