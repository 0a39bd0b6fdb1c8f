/*
 * Fetches a release archive, unpacks it beside the installed folder and, as a separate step,
 * renames it into place. The two exported steps share nothing but the name of the staged folder,
 * so staging can go on while the app runs and swapping has to wait for it. Size and hash are
 * checked on the bytes on their way to the disk, and unpacking begins only when both match.
 */
import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { once } from "node:events";
import { createWriteStream, existsSync } from "node:fs";
import { mkdir, rename, rm } from "node:fs/promises";
import { join } from "node:path";
import { Readable, Transform } from "node:stream";
import { pipeline } from "node:stream/promises";
import { fileUrl, type ReleaseFile } from "./feed";

/** Unpacked beside the installed folder, so that taking its place is a rename. */
const stagedFolder = (installed: string) => `${installed}.next`;

/** Downloads a release and unpacks it; anything but the file that the feed describes is refused. */
export async function stageRelease(
  { feed, file, installed, onProgress }: { feed: string; file: ReleaseFile; installed: string; onProgress: (percent: number) => void },
): Promise<void> {
  const staged = stagedFolder(installed);
  const archive = `${staged}.tar.gz`;
  // A folder left by an interrupted run would make the mkdir below fail.
  await rm(staged, { recursive: true, force: true });
  try {
    await download(fileUrl(feed, file), file, archive, onProgress);
    await mkdir(staged);
    await unpack(archive, staged);
    if (!existsSync(join(staged, "main.js"))) throw new Error("the update holds no app");
  } catch (error) {
    // A half-unpacked folder must not stay where swapIn looks for a complete one.
    await rm(staged, { recursive: true, force: true });
    throw error;
  } finally {
    await rm(archive, { force: true });
  }
}

/** Puts the unpacked release in the place of the installed one; a failure leaves that as it was. */
export async function swapIn(installed: string): Promise<void> {
  const previous = `${installed}.previous`;
  await rm(previous, { recursive: true, force: true });
  // "app" becomes "app.previous", then "app.next" becomes "app". The old folder has to move first,
  // because a rename can't replace a folder that has files in it.
  await rename(installed, previous);
  try {
    await rename(stagedFolder(installed), installed);
  } catch (error) {
    // Brings the old version back, so that there is still an app to start.
    await rename(previous, installed);
    throw error;
  }
  await rm(previous, { recursive: true, force: true });
}

async function download(url: string, file: ReleaseFile, target: string, onProgress: (percent: number) => void): Promise<void> {
  const response = await fetch(url);
  if (!response.ok || !response.body) throw new Error(`the update server said ${response.status}`);
  const hash = createHash("sha512");
  let size = 0;
  const checked = new Transform({
    transform(chunk: Buffer, _encoding, done) {
      size += chunk.length;
      // Stops at the first chunk beyond the announced size, so an endless answer can't fill the
      // disk.
      if (size > file.size) return done(new Error("the update is larger than announced"));
      hash.update(chunk);
      onProgress((size / file.size) * 100);
      done(null, chunk);
    },
  });
  await pipeline(Readable.fromWeb(response.body as Parameters<typeof Readable.fromWeb>[0]), checked, createWriteStream(target));
  // Too few bytes can only be noticed at the end; a changed file of the right size is caught by
  // its hash.
  if (size !== file.size || hash.digest("base64") !== file.sha512) throw new Error("the update is damaged");
}

async function unpack(archive: string, folder: string): Promise<void> {
  const tar = spawn("tar", ["-xzf", archive, "-C", folder], { stdio: "ignore" });
  // The code is null when a signal ended tar, which counts as a failure too. If tar can't be
  // started, once rejects with that error.
  const [code] = (await once(tar, "exit")) as [number | null];
  if (code !== 0) throw new Error("the update could not be unpacked");
}
