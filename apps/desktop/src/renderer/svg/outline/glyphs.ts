import { directionsOf, inOrderOfSight } from "@wenucraft/canvas-engine";
import type { Font, PathCommand } from "fontkit";

const LETTERS: Record<PathCommand["command"], string> = { moveTo: "M", lineTo: "L", quadraticCurveTo: "Q", bezierCurveTo: "C", closePath: "Z" };

export const rounded = (value: number): number => Math.round(value * 1000) / 1000;

/** The outline of a text that starts at a place on its baseline, as SVG path data. */
export function outlineOf(font: Font, text: string, x: number, y: number, size: number, rightToLeft = false): string {
  const scale = size / font.unitsPerEm;
  const { glyphs, positions } = font.layout(text, undefined, null, null, rightToLeft ? "rtl" : "ltr");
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

/** White space, and marks that only tell how letters join and read. */
const isUnseen = (character: string) => /^[\s\u200c-\u200f]$/.test(character);

/** Part of a line that the font has, or lacks, as a whole, and that reads one way. */
export interface Stretch {
  text: string;
  /** Where it begins in the line as written. */
  at: number;
  /** With brackets mirrored where it reads from right to left. */
  shown: string;
  inFont: boolean;
  level: number;
  rightToLeft: boolean;
}

/** Cuts a line into stretches, in the order in which they are seen. White space goes with characters that the font has and with others. */
export function stretchesOf(font: Font, text: string, base: "ltr" | "rtl" = "ltr"): Stretch[] {
  const { levels, mirrored } = directionsOf(text, base);
  const stretches: Stretch[] = [];
  let at = 0;
  for (const character of text) {
    const shown = mirrored.get(at) ?? character;
    const inFont = isUnseen(character) || font.hasGlyphForCodePoint(shown.codePointAt(0)!);
    const level = levels[at]!;
    const last = stretches.at(-1);
    if (last?.inFont === inFont && last.level === level) {
      last.text += character;
      last.shown += shown;
    } else stretches.push({ text: character, at, shown, inFont, level, rightToLeft: level % 2 === 1 });
    at += character.length;
  }
  return inOrderOfSight(stretches);
}
