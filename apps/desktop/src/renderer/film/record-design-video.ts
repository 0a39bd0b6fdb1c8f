import type { PageDesign } from "@wenucraft/bridge";
import { registerHooks, setControlIconBase } from "@wenucraft/canvas-engine";
import { CanvasMedia } from "@wenucraft/canvas-engine/motion";
import { filmSize, pageSeconds, type Size } from "@wenucraft/design-format";
import { BufferTarget, CanvasSource, Output } from "mediabunny";
import { registerFonts } from "../register-fonts";
import { openClip } from "./clip";
import { markColours } from "./colours";
import { inOnePiece } from "./driver-restarts";
import { chooseFormat } from "./format";
import { tell } from "./progress";
import { openSoundtrack } from "./soundtrack";

export interface RecordOptions {
  /** False leaves the music out. */
  audio?: boolean;
  fps?: number;
  minShortSide?: number;
  bitrate?: number;
}

export interface VideoRecording extends Size {
  mimeType: string;
  route: "webcodecs";
  bytes: number;
  seconds: number;
  frames: number;
  wallMs: number;
  /** Sound is in the file. */
  audio: boolean;
}

/** How much of the film, and how long a time, goes by between two reports. */
const REPORT = { film: 0.5, ms: 250 };

let recorded = new Uint8Array();

/** The file that was recorded last. */
export const film = (): Uint8Array => recorded;

export const recordDesignVideo = (doc: PageDesign, options: RecordOptions = {}): Promise<VideoRecording> => inOnePiece((isBroken) => record(doc, options, isBroken));

/** Draws and encodes one frame after the other, each as soon as the last one is done: none is lost, however busy the computer is. */
async function record(doc: PageDesign, { audio = true, fps = 30, minShortSide, bitrate = 8_000_000 }: RecordOptions, isBroken: () => boolean): Promise<VideoRecording> {
  tell("preparing");
  // What it holds may be hundreds of megabytes.
  recorded = new Uint8Array();
  const start = performance.now();
  globalThis.isMobile = false;
  if (doc.controlIconBase) setControlIconBase(doc.controlIconBase);
  await registerFonts(doc.fontUrls);
  registerHooks();

  const size = filmSize(doc, minShortSide);
  const { format, video, sound, mimeType } = await chooseFormat(size, bitrate);
  const canvas = document.createElement("canvas");
  const media = await CanvasMedia.open(canvas, { pages: doc.pages, canvas_width: doc.width, canvas_height: doc.height }, { size, openClip });
  const { seconds } = media;
  console.log(`video: recording ${seconds}s as ${mimeType} — ${doc.pages.length} page(s) of [${doc.pages.map(pageSeconds).join(", ")}]`);
  const music = audio && doc.music?.url ? await openSoundtrack(doc.music, seconds, sound) : null;

  const target = new BufferTarget();
  const output = new Output({ format, target });
  const pictures = new CanvasSource(canvas, { codec: video, bitrate, keyFrameInterval: 2, transform: { process: markColours(size) } });
  output.addVideoTrack(pictures, { frameRate: fps });
  if (music) output.addAudioTrack(music.source);
  await output.start();

  const frames = Math.max(1, Math.round(seconds * fps));
  const told = { second: 0, at: performance.now() };
  const shoot = async () => {
    await media.bringClipsTo(0);
    for (let frame = 0; frame < frames && !isBroken(); frame += 1) {
      const [second, next] = [frame / fps, (frame + 1) / fps];
      // Players stay on the last picture: it is the whole page, as in the preview.
      media.draw(frame === frames - 1 ? Infinity : second);
      await Promise.all([pictures.add(second, 1 / fps), media.bringClipsTo(next)]);
      const done = Math.min(seconds, next);
      if (done - told.second < REPORT.film && performance.now() - told.at < REPORT.ms) continue;
      Object.assign(told, { second: done, at: performance.now() });
      tell("recording", done, seconds);
    }
    if (isBroken()) music?.stop();
    else tell("encoding", seconds, seconds);
  };
  await Promise.all([shoot(), music?.play()]);
  await output.finalize();
  await media.close();
  recorded = new Uint8Array(target.buffer!);
  return { mimeType, route: "webcodecs", bytes: recorded.length, ...size, seconds, frames, wallMs: performance.now() - start, audio: music !== null };
}
