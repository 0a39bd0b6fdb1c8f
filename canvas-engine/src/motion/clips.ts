import type { ElementRecord, ImageSource } from "../model";
import { openVideo } from "../util/video";

/** A clip that one timeline has for itself. */
export interface Clip {
  /** What its picture is drawn from. */
  readonly source: ImageSource;
  /** So many seconds after it began to play; it plays over and over. */
  showAt(seconds: number): void | Promise<void>;
  /** Stands still at its start. */
  stop(): void;
}

export type OpenClip = (record: ElementRecord) => Promise<Clip>;

/** Seconds that a clip may be off before it is put right, which shows. */
const TOLERANCE = 0.3;

/** Plays by itself, beside the timeline's clock. */
export const openVideoClip: OpenClip = async ({ id, videoSrc, width, height, zunCurrentTime }) => {
  const start = Number(zunCurrentTime) || 0;
  const video = await openVideo({ id, url: `${videoSrc}#t=${start}`, width, height, currentTime: start });
  return {
    source: video,
    showAt(seconds) {
      const { duration, currentTime } = video;
      if (!(duration > 0)) return;
      const wanted = (start + seconds) % duration;
      const off = Math.abs(currentTime - wanted);
      if (Math.min(off, duration - off) > TOLERANCE && !video.seeking) video.currentTime = wanted;
      // Refused where the clip went meanwhile; the page plays without it.
      if (video.paused) void video.play().catch(() => {});
    },
    stop() {
      video.pause();
      video.currentTime = start;
    },
  };
};
