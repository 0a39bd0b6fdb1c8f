import { mkdir, rm, rmdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { CoverJob, CoverResult, Exporters } from "../exporters";
import { bytesOfDataUrl, type RenderWindow, withRenderWindow } from "../render-window";
import { replaceFile } from "../../files/replace-file";

/** The longer side of a cover at most, in pixels. */
const MAX_DIM = 512;
const RENDER = { ms: 45_000, label: "render" };
const THUMBNAIL = { ms: 20_000, label: "thumbnail" };

/** Draws the covers of these designs; one that can't be drawn is counted and keeps none of the others back. */
export const generateCovers: Exporters["generateCovers"] = async (job) => {
  const result: CoverResult = { made: 0, failed: 0 };
  const waiting = [...job.ids];
  while (waiting.length > 0) {
    await withRenderWindow(job, { width: 700, height: 700 }, async (render) => {
      let isWell = true;
      while (isWell && waiting.length > 0) {
        const id = waiting.shift()!;
        // A page that crashes takes the window along: the others get a new one.
        const isMade = await drawCover(render, job, id).catch(() => (isWell = false));
        result[isMade ? "made" : "failed"] += 1;
        job.onCover?.(id, isMade);
      }
    });
  }
  return result;
};

async function drawCover(render: RenderWindow, { vault, resolve }: CoverJob, id: string): Promise<boolean> {
  const design = resolve(id);
  if (!design?.pages.length) return false;
  await render.drawPage(design, 0, RENDER);
  const picture = bytesOfDataUrl(await render.call("thumbnail", [MAX_DIM], THUMBNAIL));
  const folder = vault.thumbnailDir(id);
  await mkdir(folder, { recursive: true });
  const file = join(folder, "cover.jpg");
  await replaceFile(file, (unfinished) => writeFile(unfinished, picture));
  vault.setCover(id, join("thumbnails", id, "cover.jpg"));
  if (vault.hasDesign(id)) return true;
  // Deleted while it was drawn: nothing of it stays behind.
  await rm(file);
  await rmdir(folder);
  return false;
}
