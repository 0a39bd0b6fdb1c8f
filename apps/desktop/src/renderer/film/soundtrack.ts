import type { DesignMusic } from "@wenucraft/design-format";
import { type AudioCodec, type AudioSample, AudioSampleSink, AudioSampleSource, EncodedPacketSink, type InputAudioTrack, MP3, OGG } from "mediabunny";
import { decodeSound } from "./decode-sound";
import { nextOf, openMedia } from "./media";

const BITS_PER_SECOND = 128_000;
/** Seconds by which one program's length of a track differs from another's. */
const SLACK = 1;

export interface Soundtrack {
  source: AudioSampleSource;
  /** Hands over the music, as fast as it is encoded. */
  play(): Promise<void>;
  stop(): void;
}

/** The music from where it is to start, for as long as the film is; null when there is none that can be read. */
export async function openSoundtrack(music: DesignMusic, seconds: number, codec: AudioCodec): Promise<Soundtrack | null> {
  const start = Number(music.start_time) || 0;
  const end = start + seconds;
  const track = await openTrack(music.url);
  const inPieces = track && new AudioSampleSink(track).samples(start, end);
  const atOnce = decodeSound(music.url, start, end);
  const isWhole = track && ((await track.input.getFormat()) !== OGG || (await reaches(track, end)));
  for (const samples of isWhole ? [inPieces, atOnce] : [atOnce, inPieces]) {
    const first = samples && (await nextOf(samples));
    // Of a track that is over by then, its last sound comes.
    if (first && first.timestamp > start - SLACK) return soundtrackOf(samples, first, seconds, codec);
    first?.close();
  }
  return null;
}

function soundtrackOf(samples: AsyncGenerator<AudioSample>, first: AudioSample, seconds: number, codec: AudioCodec): Soundtrack {
  const source = new AudioSampleSource({ codec, bitrate: BITS_PER_SECOND, transform: changesFor(first) });
  const start = first.timestamp;
  return {
    source,
    async play() {
      for (let next: AudioSample | null = first; next; next = await nextOf(samples)) {
        const second = next.timestamp - start;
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

async function openTrack(url: string): Promise<InputAudioTrack | null> {
  // MP3 inside a WAV file is found only by who looks for nothing else.
  for (const formats of [undefined, [MP3]]) {
    try {
      const track = await openMedia(url, formats).getPrimaryAudioTrack();
      if (track && (await track.canDecode())) return track;
    } catch (reason) {
      console.warn("music can't be read in pieces:", reason);
    }
  }
  return null;
}

/** Of several tracks that follow each other in one Ogg file, only the first is found, and ends too early. */
async function reaches(track: InputAudioTrack, second: number): Promise<boolean> {
  const last = await new EncodedPacketSink(track).getPacket(second, { metadataOnly: true }).catch(() => null);
  return !last || last.timestamp + last.duration > second - SLACK;
}
