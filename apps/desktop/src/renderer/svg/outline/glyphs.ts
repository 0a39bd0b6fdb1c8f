import type { Font, PathCommand } from "fontkit";

const LETTERS: Record<PathCommand["command"], string> = { moveTo: "M", lineTo: "L", quadraticCurveTo: "Q", bezierCurveTo: "C", closePath: "Z" };

export const rounded = (value: number): number => Math.round(value * 1000) / 1000;

/** The outline of a text that starts at a place on its baseline, as SVG path data. */
export function outlineOf(font: Font, text: string, x: number, y: number, size: number): string {
  const scale = size / font.unitsPerEm;
  const { glyphs, positions } = font.layout(text);
  let pen = x;
  return glyphs
    .map(({ path }, i) => {
      const { xAdvance, xOffset, yOffset } = positions[i]!;
      const [left, baseline] = [pen + xOffset * scale, y - yOffset * scale];
      pen += xAdvance * scale;
      const place = (value: number, axis: number) => rounded(axis % 2 ? baseline - value * scale : left + value * scale);
      return path.commands.map(({ command, args }) => LETTERS[command] + args.map(place).join(" ")).join("");
    })
    .join("");
}

export const widthOf = (font: Font, text: string, size: number): number => (font.layout(text).advanceWidth / font.unitsPerEm) * size;

const isSpace = (character: string) => character.trim() === "";

/** Cuts a text where characters that the font has and those that it lacks meet. White space goes with any. */
export function stretchesOf(font: Font, text: string): { text: string; inFont: boolean; start: number }[] {
  const stretches: ReturnType<typeof stretchesOf> = [];
  let start = 0;
  for (const character of text) {
    const inFont = isSpace(character) || font.hasGlyphForCodePoint(character.codePointAt(0)!);
    const last = stretches.at(-1);
    if (last?.inFont === inFont) last.text += character;
    else stretches.push({ text: character, inFont, start });
    start += character.length;
  }
  return stretches;
}
