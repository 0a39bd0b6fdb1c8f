import type { CanvasMedia } from "./canvas-media";

/** A window in the background draws nothing, and would never come to the end. */
const GRACE_MS = 1500;
/** How long the pictures wait for the music. */
const PATIENCE_MS = 500;

/** Plays a design once, by the clock. Ending it early, by what this answers, calls no `done`. */
export function play(media: CanvasMedia, music: HTMLAudioElement | null, done: () => void): () => void {
  const length = media.seconds * 1000;
  let start: number | undefined;
  let frame = 0;
  let isOver = false;

  const end = () => {
    isOver = true;
    cancelAnimationFrame(frame);
    clearTimeout(timer);
    music?.pause();
    media.rest();
  };
  const finish = () => {
    end();
    done();
  };
  const next = (now: number) => {
    start ??= now;
    if (now - start >= length) return finish();
    const second = (now - start) / 1000;
    void media.bringClipsTo(second);
    media.draw(second);
    frame = requestAnimationFrame(next);
  };

  const begin = () => {
    if (!isOver && frame === 0) frame = requestAnimationFrame(next);
  };

  media.rehearse();
  const timer = setTimeout(finish, length + GRACE_MS);
  if (!music) begin();
  else {
    setTimeout(begin, PATIENCE_MS);
    const catchUp = () => {
      if (start !== undefined) music.currentTime += (performance.now() - start) / 1000;
    };
    // A track that can't be played leaves the pictures alone.
    music.play().then(catchUp).catch(() => {}).finally(begin);
  }
  return end;
}
