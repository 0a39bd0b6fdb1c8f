import { mkdir, open } from "node:fs/promises";
import type { PageDesign } from "@wenucraft/bridge";
import { timelineSeconds } from "@wenucraft/design-format";
import { replaceFile, tryReplacing } from "../../files/replace-file";
import { exportFiles } from "../export-files";
import type { Exporters } from "../exporters";
import { type RenderWindow, withRenderWindow } from "../render-window";

const LONGEST = 300;
/** What the slowest frame may take beyond the film's own length. */
const GRACE = 60;
const SLICE = 8 * 2 ** 20;

/** How long the film will be; refuses one that is too long. */
export function filmSeconds(doc: PageDesign): number {
  const seconds = timelineSeconds(doc);
  if (seconds > LONGEST) throw new Error(`a ${seconds}s timeline is longer than the 5 minute limit`);
  return seconds;
}

export const exportDesignVideo: Exporters["exportDesignVideo"] = async (job) => {
  const { doc, audio = true, onProgress } = job;
  await mkdir(job.outDir, { recursive: true });
  // Making a film takes minutes: nobody should wait for one that can't be kept.
  await tryReplacing(exportFiles(job, "mp4")[0]!);
  const length = filmSeconds(doc);
  return withRenderWindow(job, { width: 800, height: 800 }, async (render) => {
    render.window.onConsole(({ text }) => console.log(`[video] ${text.slice(0, 200)}`));
    await render.load();
    const recording = render.call("recordDesignVideo", [doc, { audio }]);
    // Told below, after the last report.
    recording.catch(() => {});
    const limit = { ms: (length + GRACE) * 1000, label: "record" };
    for (let told; (told = await render.call("filmProgress", [], limit)); ) told.forEach((progress) => onProgress?.(progress));
    const { bytes, frames, wallMs, mimeType, ...facts } = await recording;
    onProgress?.({ phase: "saving", elapsed: length, total: length });

    if (bytes === 0) throw new Error("the recording is empty");
    const format = mimeType.includes("mp4") ? "mp4" : "webm";
    if (format === "mp4" && !isMp4(await render.call("filmSlice", [0, 12]))) throw new Error("the recording is not a valid MP4");
    const [file] = exportFiles(job, format) as [string];
    await replaceFile(file, (unfinished) => save(render, bytes, unfinished));
    const fps = Math.round((frames / Math.max(0.001, wallMs / 1000)) * 10) / 10;
    const lostMusic = audio && Boolean(doc.music?.url) && !facts.audio;
    return { ...facts, lostMusic, file, files: [file], format, mimeType, bytes, valid: true, frames, fps };
  });
};

const isMp4 = (start: Uint8Array) => Buffer.from(start).toString("latin1", 4, 8) === "ftyp";

async function save(render: RenderWindow, bytes: number, file: string): Promise<void> {
  const target = await open(file, "w");
  try {
    for (let at = 0; at < bytes; at += SLICE) await target.writeFile(await render.call("filmSlice", [at, Math.min(bytes, at + SLICE)]));
  } finally {
    await target.close();
  }
}
