import type { ElementRecord, ImageSource } from "../model";
import { openVideo } from "../util/video";

/** A clip that one timeline has for itself. */
export interface Clip {
  /** What its picture is drawn from. */
  readonly source: ImageSource;
  /** So many seconds after it began to play; it plays over and over, for `total` seconds altogether. */
  showAt(seconds: number, total: number): void | Promise<void>;
  /** Stands still at its start. */
  stop(): void;
}

export type OpenClip = (record: ElementRecord) => Promise<Clip>;

/**
 * No clip begins again for less than these seconds, which would look like a slip: it holds its last picture. One that is as
 * long as its page runs out early, since clips begin a tenth of a second in.
 */
const GLIMPSE = 0.25;

/** Where a clip stands that began at `start` so many seconds ago and plays for `total`, and whether it won't begin again. */
export function placeInClip(length: number, start: number, seconds: number, total: number): { place: number; isLast: boolean } {
  const whole = start + total;
  const rounds = Math.floor(whole / length) + (whole % length < GLIMPSE ? 0 : 1);
  const end = length * Math.max(1, rounds);
  const played = start + seconds;
  return { place: played < end ? played % length : length, isLast: played >= end - length };
}

/** Seconds that a clip may be off before it is put right, which shows. */
const TOLERANCE = 0.3;

/** Plays by itself, beside the timeline's clock. */
export const openVideoClip: OpenClip = async ({ id, videoSrc, width, height, zunCurrentTime }) => {
  const start = Number(zunCurrentTime) || 0;
  const video = await openVideo({ id, url: `${videoSrc}#t=${start}`, width, height, currentTime: start });
  return {
    source: video,
    showAt(seconds, total) {
      const { duration, currentTime } = video;
      if (!(duration > 0)) return;
      const { place, isLast } = placeInClip(duration, start, seconds, total);
      video.loop = !isLast;
      const off = Math.abs(currentTime - place);
      const isNear = off <= TOLERANCE;
      if (!isNear && duration - off > TOLERANCE && !video.seeking) video.currentTime = place;
      // Refused where the clip went meanwhile; the page plays without it.
      if (video.paused && !(video.ended && isNear)) void video.play().catch(() => {});
    },
    stop() {
      video.pause();
      video.currentTime = start;
    },
  };
};
