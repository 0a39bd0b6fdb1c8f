import type { PageDesign } from "@wenucraft/bridge";
import { tellEnd } from "./progress";
import type { RecordOptions, VideoRecording } from "./record-design-video";

/** Reading and writing films takes much code, which loads when there is one to make. */
const recorder = () => import("./record-design-video");

export async function recordDesignVideo(doc: PageDesign, options?: RecordOptions): Promise<VideoRecording> {
  try {
    return await (await recorder()).recordDesignVideo(doc, options);
  } finally {
    tellEnd();
  }
}

/** For a developer's console: one page alone, at the design's own size and without music. */
export async function recordVideo(doc: PageDesign, pageIndex: number, { secondsPerPage = 3, ...options }: RecordOptions & { secondsPerPage?: number } = {}) {
  const page = { ...doc.pages[pageIndex]!, time: secondsPerPage };
  const recording = await recordDesignVideo({ ...doc, pages: [page], music: null }, { minShortSide: 0, ...options });
  const animatedTypes = page.elements.filter(({ zunAnimationType: type }) => type && type !== "none").length;
  return { ...recording, bytes: [...(await filmSlice(0, recording.bytes))], totalVideoTime: recording.seconds, animatedTypes };
}

/** A part of the film that was recorded: hundreds of megabytes at once would take a minute to leave this page. */
export const filmSlice = async (from: number, to: number): Promise<Uint8Array> => (await recorder()).film().subarray(from, to);
