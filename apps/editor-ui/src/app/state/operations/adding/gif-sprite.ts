/** The frames of a GIF side by side in one PNG, from the left. */
interface SpriteSheet {
  bytes: Uint8Array;
  /** Of one frame. */
  width: number;
  height: number;
  frames: number;
  /** Milliseconds; the first frame's delay stands for all. */
  frameTime: number;
  /** Not all of the GIF's frames fitted. */
  trimmed: boolean;
}

const MAX_SHEET_WIDTH = 16_384;
const DEFAULT_FRAME_MS = 30;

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
  const first = (await decoder.decode({ frameIndex: 0 })).image;
  const width = first.displayWidth || first.codedWidth;
  const height = first.displayHeight || first.codedHeight;
  const frameTime = Math.round((first.duration ?? 0) / 1000) || DEFAULT_FRAME_MS;
  first.close();
  if (!width || !height) return null;

  const frames = spreadFrames(total, width);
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
  return { bytes, width, height, frames: frames.length, frameTime, trimmed: frames.length < total };
}

/** The frames to keep: all that fit in the widest sheet, spread evenly over the GIF's length. */
export function spreadFrames(total: number, width: number): number[] {
  const count = Math.min(total, Math.max(1, Math.floor(MAX_SHEET_WIDTH / width)));
  return Array.from({ length: count }, (_, index) => Math.min(total - 1, Math.round((index * total) / count)));
}
