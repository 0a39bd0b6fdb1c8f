import type { Font } from "fontkit";

/** Fonts whose text is written as shapes, by family; null for a file that couldn't be read. */
const outlineFonts = new Map<string, Font | null>();

export const readableFont = (family: string): Font | undefined => outlineFonts.get(family) ?? undefined;
export const isOutlined = (family: string): boolean => outlineFonts.has(family);
export const isUnreadable = (family: string): boolean => outlineFonts.get(family) === null;

/** Reads font files, by family, in place of those read before. */
export async function prepareOutlines(fonts: Record<string, string>): Promise<{ family: string; ok: boolean }[]> {
  outlineFonts.clear();
  const report = [];
  for (const [family, url] of Object.entries(fonts)) {
    const font = await read(url).catch(() => null);
    outlineFonts.set(family, font);
    report.push({ family, ok: font !== null });
  }
  return report;
}

async function read(url: string): Promise<Font | null> {
  const response = await fetch(url);
  if (!response.ok) return null;
  const { create } = await import("fontkit");
  const font = create(new Uint8Array(await response.arrayBuffer()) as Buffer);
  return "fonts" in font ? (font.fonts[0] ?? null) : font;
}
