/*
 * Encodes an MP4 in memory from two canvases: one holds a fixed picture, the other is painted anew
 * for each frame and handed to the encoder. All pictures are added first, then the music, and
 * finalizing completes the file. Nothing is returned, since the time it takes is what matters.
 */
import { registerAacEncoder } from "@mediabunny/aac-encoder";
import { ALL_FORMATS, AudioSampleSink, AudioSampleSource, BufferTarget, canEncodeAudio, CanvasSink, CanvasSource, Input, Mp4OutputFormat, Output, UrlSource } from "mediabunny";
import { markColours } from "../../src/renderer/film/colours";

export interface PlainFilm {
  width: number;
  height: number;
  frames: number;
  clip: { url: string; frames: number };
  music: string;
}

const open = (url: string) => new Input({ source: new UrlSource(url), formats: ALL_FORMATS });

/** Runs in a page: the least that any film with a clip and music takes. One picture moves, and the clip plays on it. */
export async function makePlainFilm({ width, height, frames, clip, music }: PlainFilm): Promise<void> {
  const surface = () => Object.assign(document.createElement("canvas"), { width, height });
  const [picture, film] = [surface(), surface()];
  const [paint, ctx] = [picture, film].map((canvas) => canvas.getContext("2d")!) as [CanvasRenderingContext2D, CanvasRenderingContext2D];
  // Scatters 300 patches by remainders, the same on every run. On a film of 800 × 800, patch 10
  // gets hue 110 and lies at 570, 510.
  for (let i = 0; i < 300; i += 1) {
    paint.fillStyle = `hsl(${(i * 47) % 360}, 60%, 55%)`;
    paint.fillRect((i * 137) % width, (i * 211) % height, 120, 90);
  }

  // A browser without an AAC encoder of its own gets one here, before the audio track needs it.
  if (!(await canEncodeAudio("aac"))) registerAacEncoder();
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: "in-memory" }), target: new BufferTarget() });
  const pictures = new CanvasSource(film, { codec: "avc", bitrate: 8_000_000, keyFrameInterval: 2, transform: { process: markColours({ width, height }) } });
  const sound = new AudioSampleSource({ codec: "aac", bitrate: 128_000 });
  output.addVideoTrack(pictures, { frameRate: 30 });
  output.addAudioTrack(sound);
  await output.start();

  // Three canvases are used in turn, so a frame has to be drawn before the iterator comes round to
  // its canvas again.
  const playing = new CanvasSink((await open(clip.url).getPrimaryVideoTrack())!, { poolSize: 3 }).canvases();
  for (let i = 0; i < frames; i += 1) {
    ctx.drawImage(picture, i, i);
    // Past the clip's frames, or when the clip ends early, this is empty and the picture alone is
    // shown.
    const shown = i < clip.frames ? (await playing.next()).value : null;
    if (shown) ctx.drawImage(shown.canvas, 0, 0, width, width);
    // Waiting here keeps the loop from running ahead of the encoder.
    await pictures.add(i / 30, 1 / 30);
  }
  // The film may end before the clip does; this ends the iterator, so that it can let go of what
  // it has decoded.
  await playing.return(undefined);
  // Cuts the music to the film's length: 240 frames take 8 seconds.
  for await (const sample of new AudioSampleSink((await open(music).getPrimaryAudioTrack())!).samples(0, frames / 30)) {
    await sound.add(sample);
    sample.close();
  }
  await output.finalize();
}
