import type { Font } from "fontkit";

/** Fonts whose text is written as shapes, by family; null for a file that couldn't be read. */
const outlineFonts = new Map<string, Font | null>();

export const readableFont = (family: string): Font | undefined => outlineFonts.get(family) ?? undefined;
export const isOutlined = (family: string): boolean => outlineFonts.has(family);
export const isUnreadable = (family: string): boolean => outlineFonts.get(family) === null;

/** Reads font files, by family, in place of those read before. */
export async function prepareOutlines(fonts: Record<string, string>): Promise<{ family: string; ok: boolean }[]> {
  const reading = Object.entries(fonts).map(async ([family, url]) => [family, await read(url).catch(() => null)] as const);
  const found = await Promise.all(reading);
  outlineFonts.clear();
  for (const [family, font] of found) outlineFonts.set(family, font);
  return found.map(([family, font]) => ({ family, ok: font !== null }));
}

async function read(url: string): Promise<Font | null> {
  const [response, { create }] = await Promise.all([fetch(url), import("fontkit")]);
  if (!response.ok) return null;
  const font = create(new Uint8Array(await response.arrayBuffer()) as Buffer);
  return "fonts" in font ? (font.fonts[0] ?? null) : font;
}
