import { directionsOf, inOrderOfSight } from "@wenucraft/canvas-engine";
import type { Font, PathCommand } from "fontkit";
import { emboldened } from "./emboldened";

const LETTERS: Record<PathCommand["command"], string> = { moveTo: "M", lineTo: "L", quadraticCurveTo: "Q", bezierCurveTo: "C", closePath: "Z" };

export const rounded = (value: number): number => Math.round(value * 1000) / 1000;

interface Letters extends Pick<Stretch, "shown" | "rightToLeft"> {
  /** Where they begin, on their baseline. */
  x: number;
  y: number;
  size: number;
  /** How much is added to them on all sides. */
  bolder: number;
  /** Slants and turns them: a transform of the whole shape would do so with its gradient, too. */
  form?: DOMMatrix;
}

/**
 * Where letters are read anew: behind a Hindi or Gujarati I, or some fonts put the signs of the next syllable onto it, and "invitation" is misspelt;
 * and behind Latin ones, or others would be joined by the rules for these.
 */
const READ_ANEW = /(?<=[\u093f\u0abf])(?=\p{L})|(?=\p{L})(?!\p{Script=Latin})(?<=\p{Script=Latin}\P{L}*)/u;

/** The outline of letters, as SVG path data. */
export function outlineOf(font: Font, { shown, rightToLeft, x, y, size, bolder, form = new DOMMatrix() }: Letters): string {
  const { a, b, c, d, e, f } = form;
  const scale = size / font.unitsPerEm;
  const parts = shown.split(READ_ANEW).map((part) => font.layout(part, undefined, null, null, rightToLeft ? "rtl" : "ltr"));
  let pen = x;
  return parts
    .flatMap(({ glyphs, positions }) => glyphs.map(({ path }, i) => ({ path, ...positions[i]! })))
    .map(({ path, xAdvance, xOffset, yOffset }) => {
      const [left, baseline] = [pen + xOffset * scale, y - yOffset * scale];
      pen += xAdvance * scale;
      const place = (value: number, i: number, args: number[]) => {
        const [px, py] = i % 2 ? [args[i - 1]!, value] : [value, args[i + 1]!];
        const [x, y] = [left + px * scale, baseline - py * scale];
        return rounded(i % 2 ? b * x + d * y + f : a * x + c * y + e);
      };
      const commands = bolder ? emboldened(path.commands, bolder / scale) : path.commands;
      return commands.map(({ command, args }) => LETTERS[command] + args.map(place).join(" ")).join("");
    })
    .join("");
}

/** Marks that only tell how letters join and read. */
const isUnseen = (character: string) => /^[\u200c-\u200f]$/.test(character);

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

/** Cuts a line into stretches, in the order in which they are seen. */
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
