import type { Font } from "fontkit";

/** Fonts whose text is written as shapes, by family, and there by the size of letters; null for a file that couldn't be read. */
const outlineFonts = new Map<string, ((size: number) => Font) | null>();

export const readableFont = (family: string, size: number): Font | undefined => outlineFonts.get(family)?.(size);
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

async function read(url: string): Promise<((size: number) => Font) | null> {
  const [response, { create }] = await Promise.all([fetch(url), import("fontkit")]);
  if (!response.ok) return null;
  const file = create(new Uint8Array(await response.arrayBuffer()) as Buffer);
  const font = "fonts" in file ? file.fonts[0] : file;
  if (!font) return null;
  const forSize = asDrawn(font);
  // Throws for a font of pictures, such as coloured emoji. Letters of several colours have no outline of their own.
  const [letter] = forSize(16).layout("a").glyphs;
  return letter?.type === "COLR" || letter?.type === "SBIX" ? null : forSize;
}

/** The page gives letters of variable fonts the form for their size, and never the font's own bold. */
function asDrawn(font: Font): (size: number) => Font {
  if (Object.keys(font.variationAxes).length === 0) return () => font;
  const known = new Map<number, Font>();
  return (size) => {
    const drawn = known.get(size) ?? font.getVariation({ wght: 400, opsz: size });
    known.set(size, drawn);
    return drawn;
  };
}
