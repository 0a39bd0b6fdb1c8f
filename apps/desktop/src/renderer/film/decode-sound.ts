import { AudioSample } from "mediabunny";

/** Seconds: they take nearly a gigabyte. */
const LONGEST = 900;
const RATE = 48_000;
const FIRST_BYTES = 2 ** 20;

/** A part of a track that only the browser's player knows how to read. */
export async function* decodeSound(url: string, from: number, to: number): AsyncGenerator<AudioSample> {
  if (to > LONGEST) throw new Error("The music begins too late in its track.");
  const sound = partOf(await decodeUntil(url, to), from, to);
  if (sound) yield* AudioSample.fromAudioBuffer(sound, from);
}

/** The player decodes a file at once, so it gets no more of it than is needed. */
async function decodeUntil(url: string, second: number): Promise<AudioBuffer> {
  const file = await (await fetch(url)).blob();
  for (let bytes = FIRST_BYTES; ; ) {
    const isWhole = bytes >= file.size;
    const start = await file.slice(0, bytes).arrayBuffer();
    const sound = await new OfflineAudioContext(2, 1, RATE).decodeAudioData(start).catch((reason: unknown) => {
      if (isWhole) throw reason;
    });
    if (sound && (isWhole || sound.duration > second)) return sound;
    bytes *= sound ? (1.2 * second) / sound.duration : 2;
  }
}

/** A copy, so that the rest needn't be kept. */
function partOf(sound: AudioBuffer, from: number, to: number): AudioBuffer | null {
  const [first, end] = [from, Math.min(to, sound.duration)].map((second) => Math.round(second * RATE)) as [number, number];
  if (first >= end) return null;
  const part = new AudioBuffer({ length: end - first, numberOfChannels: sound.numberOfChannels, sampleRate: RATE });
  for (let channel = 0; channel < sound.numberOfChannels; channel++) part.copyToChannel(sound.getChannelData(channel).subarray(first, end), channel);
  return part;
}
