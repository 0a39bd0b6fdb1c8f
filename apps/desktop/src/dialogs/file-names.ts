import { cutText } from "@wenucraft/design-format";

/** File systems count bytes, up to 255; an extension and a page's number follow. */
const MOST_BYTES = 200;

/** A text as a name that every file system takes; the fallback when nothing is left of it. */
export function fileNameFrom(text: string, length: number, fallback: string): string {
  let name = cutText(text.trim().replace(/[\\/:*?"<>|\p{Cc}]+/gu, "-"), length);
  while (Buffer.byteLength(name) > MOST_BYTES) name = cutText(name, name.length - 1);
  return name || fallback;
}

/** Plain letters only, for names that scripts handle. */
export const plainFileName = (text: string): string => text.replace(/[^A-Za-z0-9_.-]+/g, "_");
