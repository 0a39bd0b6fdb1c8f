import type { DesignMusic } from "@wenucraft/design-format";
import { type AudioCodec, type AudioSample, AudioSampleSink, AudioSampleSource } from "mediabunny";
import { nextOf, openMedia } from "./media";

const BITS_PER_SECOND = 128_000;

export interface Soundtrack {
  source: AudioSampleSource;
  /** Hands over the music, as fast as it is encoded. */
  play(): Promise<void>;
  stop(): void;
}

/** The music from where it is to start, for as long as the film is; null when there is none that can be read. */
export async function openSoundtrack(music: DesignMusic, seconds: number, codec: AudioCodec): Promise<Soundtrack | null> {
  const start = Number(music.start_time) || 0;
  const samples = await read(music.url, start, start + seconds);
  let next = samples && (await nextOf(samples));
  if (!samples || !next) return null;
  const source = new AudioSampleSource({ codec, bitrate: BITS_PER_SECOND, transform: changesFor(next) });
  const first = next.timestamp;
  return {
    source,
    async play() {
      for (; next; next = await nextOf(samples)) {
        const second = next.timestamp - first;
        next.setTimestamp(second);
        if (second < seconds) await source.add(next);
        next.close();
      }
    },
    stop: () => void samples.return(undefined),
  };
}

/** Only what not every player knows: with another rate, music gets tones that aren't in it. */
const changesFor = ({ sampleRate, numberOfChannels }: AudioSample) => ({
  ...(sampleRate !== 44_100 && sampleRate !== 48_000 && { sampleRate: 48_000 }),
  ...(numberOfChannels > 2 && { numberOfChannels: 2 }),
});

async function read(url: string, from: number, to: number): Promise<AsyncGenerator<AudioSample> | null> {
  try {
    const track = await openMedia(url).getPrimaryAudioTrack();
    return track && (await track.canDecode()) ? new AudioSampleSink(track).samples(from, to) : null;
  } catch (reason) {
    console.warn("music can't be read, filming without it:", reason);
    return null;
  }
}
