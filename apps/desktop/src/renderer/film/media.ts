import { ALL_FORMATS, Input, type InputFormat, UrlSource } from "mediabunny";

/** A clip or a track, read piece by piece: whole, a long one would fill the memory. */
export const openMedia = (url: string, formats: InputFormat[] = ALL_FORMATS) => new Input({ source: new UrlSource(url, { getRetryDelay: () => null }), formats });

/** The next picture or sound; a damaged file ends where it can't be read any further. */
export async function nextOf<T>(parts: AsyncGenerator<T>): Promise<T | null> {
  try {
    return (await parts.next()).value ?? null;
  } catch (reason) {
    console.warn("a clip or the music breaks off, filming on without the rest:", reason);
    return null;
  }
}
