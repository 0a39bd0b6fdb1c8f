import { canvasOf } from "@wenucraft/canvas-engine";
import { type OpenClip, placeInClip } from "@wenucraft/canvas-engine/motion";
import { type InputVideoTrack, type VideoSample, VideoSampleSink } from "mediabunny";
import { nextOf, openMedia } from "./media";

/**
 * Seconds by which a clip's next frame may come too early, or the one after it be late: nearly a film's frame. Files hold
 * no exact times, and by those alone some frames would come twice and others never. For the same reason it is no whole
 * number of frames of a faster clip.
 */
const SLACK = 0.027;

/** A clip that is decoded frame by frame: none is left out, however long each takes. */
export const openClip: OpenClip = async (record) => {
  const input = openMedia(record.videoSrc!);
  const track = await input.getPrimaryVideoTrack().catch(() => null);
  if (!track || !(await track.canDecode())) {
    console.warn("video can't be read, filming without it:", record.videoSrc);
    const [source] = canvasOf(record.width ?? 1, record.height ?? 1);
    return { source, showAt() {}, stop() {} };
  }
  await readColoursAsOnBoard(track);
  const [source, ctx] = canvasOf(await track.getDisplayWidth(), await track.getDisplayHeight());
  ctx.imageSmoothingQuality = "high";
  const sink = new VideoSampleSink(track);
  const start = Number(record.zunCurrentTime) || 0;
  const length = await input.computeDuration();
  let frames: AsyncGenerator<VideoSample> | null = null;
  let next: VideoSample | null = null;
  let last = 0;

  const advance = async () => (next = await nextOf(frames!));
  const showAt = async (seconds: number, total: number) => {
    const { place: wanted } = placeInClip(length, start, seconds, total);
    let due = wanted + SLACK;
    if (!frames || wanted < last) {
      stop();
      frames = sink.samples(wanted);
      await advance();
      // It begins with a picture, even if its sound comes first.
      due = Infinity;
    }
    last = wanted;
    let shown: VideoSample | null = null;
    for (; next && next.timestamp <= due; due = wanted - SLACK) {
      shown?.close();
      shown = next;
      await advance();
    }
    // Only the last one that was due: drawing a frame takes longer than decoding it.
    if (shown) draw(shown);
  };
  const draw = (frame: VideoSample) => {
    ctx.clearRect(0, 0, source.width, source.height);
    frame.drawWithFit(ctx, { fit: "fill" });
    frame.close();
  };
  const stop = () => {
    void frames?.return(undefined);
    next?.close();
    frames = next = null;
  };
  await showAt(0, Infinity);
  // Until its page comes, no decoder waits for it.
  stop();
  return { source, showAt, stop };
};

/** From this height on, a clip that doesn't say how its colours are written has those of high definition. */
const HIGH_DEFINITION = 720;

/** As the board's player does; the decoder by itself takes every such clip for one in high definition. */
async function readColoursAsOnBoard(track: InputVideoTrack): Promise<void> {
  const config = await track.getDecoderConfig();
  if (!config || config.colorSpace?.matrix || (await track.getCodedHeight()) >= HIGH_DEFINITION) return;
  track.getDecoderConfig = () => Promise.resolve({ ...config, colorSpace: { ...config.colorSpace, matrix: "smpte170m" } });
}
