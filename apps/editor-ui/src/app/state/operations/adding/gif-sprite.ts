/** The frames of a GIF side by side in one PNG, from the left. */
interface SpriteSheet {
  bytes: Uint8Array;
  /** Of one frame. */
  width: number;
  height: number;
  frames: number;
  /** Milliseconds; the sheet lasts as long as the GIF. */
  frameTime: number;
  /** Not all of the GIF's frames fitted. */
  trimmed: boolean;
}

const MAX_SHEET_WIDTH = 16_384;
const DEFAULT_FRAME_MS = 30;
/** A longer pause says nothing more. */
const PAUSE_MS = 2000;

/** Null for a GIF that stands still or can't be drawn; rejects when the file can't be read. */
export async function spriteFromGif(url: string): Promise<SpriteSheet | null> {
  if (!("ImageDecoder" in globalThis)) return null;
  const response = await fetch(url);
  const decoder = new ImageDecoder({ data: await response.arrayBuffer(), type: "image/gif" });
  try {
    await decoder.tracks.ready;
    const total = decoder.tracks.selectedTrack?.frameCount ?? 0;
    return total < 2 ? null : await layFrames(decoder, total);
  } catch {
    return null;
  } finally {
    decoder.close();
  }
}

async function layFrames(decoder: ImageDecoder, total: number): Promise<SpriteSheet | null> {
  let [width, height] = [0, 0];
  const delays: number[] = [];
  for (let frameIndex = 0; frameIndex < total; frameIndex += 1) {
    const { image } = await decoder.decode({ frameIndex });
    width ||= image.displayWidth || image.codedWidth;
    height ||= image.displayHeight || image.codedHeight;
    delays.push(Math.round((image.duration ?? 0) / 1000) || DEFAULT_FRAME_MS);
    image.close();
  }
  if (!width || !height) return null;

  const { frames, frameTime, trimmed } = spreadFrames(delays, width);
  const sheet = new OffscreenCanvas(width * frames.length, height);
  const ctx = sheet.getContext("2d");
  if (!ctx) return null;
  for (const [place, frameIndex] of frames.entries()) {
    const { image } = await decoder.decode({ frameIndex });
    ctx.drawImage(image, place * width, 0, width, height);
    image.close();
  }
  const png = await sheet.convertToBlob({ type: "image/png" });
  const bytes = new Uint8Array(await png.arrayBuffer());
  return { bytes, width, height, frames: frames.length, frameTime, trimmed };
}

/**
 * The frames of a sheet, each of which shows equally long: one that the GIF holds for longer comes several times. If they
 * don't all fit in the widest sheet, pauses become shorter first; then frames are left out all over the GIF's length, and the
 * others last longer.
 */
export function spreadFrames(delays: number[], width: number): { frames: number[]; frameTime: number; trimmed: boolean } {
  const room = Math.max(1, Math.floor(MAX_SHEET_WIDTH / width));
  const length = total(delays);
  // As long as the quickest frames, but for a few odd ones. More steps than the widest sheet has pixels would never show.
  const step = Math.max(atShare(0.1, delays), length / MAX_SHEET_WIDTH);
  const times = delays.map((delay) => Math.max(1, Math.round(delay / step)));
  const all = shortenPauses(times, room, PAUSE_MS / step).flatMap((count, frame) => Array<number>(count).fill(frame));
  const count = Math.min(all.length, room);
  const frames = Array.from({ length: count }, (_, index) => all[Math.min(all.length - 1, Math.round((index * all.length) / count))]);
  const frameTime = Math.round((length / total(times)) * (all.length / count));
  return { frames, frameTime, trimmed: new Set(frames).size < delays.length };
}

/** They give way to frames that move, down to a tenth of the sheet; a GIF that mostly stands still keeps half its length. */
function shortenPauses(times: number[], room: number, pause: number): number[] {
  const upTo = (most: number) => times.map((count) => Math.min(count, most));
  const usual = atShare(0.5, times);
  const steps = Math.max(room, 1.1 * total(upTo(usual)), total(upTo(pause)) / 2);
  let most = Math.max(...times);
  while (most > usual && total(upTo(most)) > steps) most -= 1;
  return upTo(most);
}

const total = (numbers: number[]) => numbers.reduce((sum, number) => sum + number);

const atShare = (share: number, numbers: number[]) => numbers.toSorted((a, b) => a - b)[Math.floor(share * numbers.length)];
