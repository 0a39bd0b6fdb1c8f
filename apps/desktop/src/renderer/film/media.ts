import { ALL_FORMATS, Input, UrlSource } from "mediabunny";

/** A clip or a track, read piece by piece: whole, a long one would fill the memory. */
export const openMedia = (url: string) => new Input({ source: new UrlSource(url, { getRetryDelay: () => null }), formats: ALL_FORMATS });
