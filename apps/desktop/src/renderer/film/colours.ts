import type { Size } from "@wenucraft/design-format";
import { VideoSample } from "mediabunny";

/** The encoder writes colours in the range that its pictures are marked with. */
const FILM_COLOURS = { primaries: "bt709", transfer: "iec61966-2-1", matrix: "rgb", fullRange: false } as const;

/**
 * Marks each picture of a film, so that black becomes 16 there and white 235. Left as the browser makes them, they would
 * go from 0 to 255, which many players don't know: pale colours turn white there.
 */
export function markColours({ width, height }: Size): (picture: VideoSample) => Promise<VideoSample> {
  // For all pictures: new memory for each one takes longer than encoding it.
  const pixels = new Uint8Array(4 * width * height);
  return async (picture) => {
    await picture.copyTo(pixels);
    const { timestamp, duration, microsecondTimestamp } = picture;
    const format = picture.format as VideoPixelFormat;
    const marked = new VideoFrame(pixels, { format, codedWidth: width, codedHeight: height, timestamp: microsecondTimestamp, colorSpace: FILM_COLOURS });
    return new VideoSample(marked, { timestamp, duration });
  };
}
