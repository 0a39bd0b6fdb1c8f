import { Textbox } from "../model";
import type { Hook } from "../util/install-once";
import { mayBreakBeside, wordParts } from "../util/word-parts";
import { hasJoinedLetters } from "./reading-order/stretches";

/** What the object model keeps to itself. */
type Box = Textbox & { _getWidthOfCharSpacing(): number };

type Words = ReturnType<Textbox["getGraphemeDataForRender"]>;
/** Before one that `isJoined` stands no space. */
type Word = Words["wordsData"][number][number] & { isJoined?: boolean };

/** Stored widths are rounded. */
const ROUNDING = 0.1;

/** Chinese, Japanese, Thai and others leave no spaces between words: the object model would make the box as wide as a whole sentence. */
export const WordsWithoutSpacesHook: Hook = {
  hook() {
    const { getGraphemeDataForRender, _wrapLine, missingNewlineOffset } = Textbox.prototype;
    Object.assign(Textbox.prototype, {
      getGraphemeDataForRender(this: Box, lines: string[]): Words {
        if (this.splitByGrapheme || !lines.some(mayBreakBeside)) return getGraphemeDataForRender.call(this, lines);
        const words = lines.map((line, index) => {
          let start = 0;
          return this.wordSplit(line).map((word) => {
            const letters = this.graphemeSplit(word);
            const parts = measure(this, letters, index, start);
            start += letters.length + 1;
            return parts;
          });
        });
        // One that can't break makes the box wider: others may stay whole there, as they will when the text is opened again.
        const room = Math.max(this.width + this._getWidthOfCharSpacing(), widest(words.flat(2))) + ROUNDING;
        const wordsData = words.map((line) => line.flatMap((parts) => joinIfFits(parts, room)));
        return { wordsData, largestWordWidth: widest(wordsData.flat()) };
      },

      _wrapLine(this: Box, line: number, width: number, data: Words): string[][] {
        const words: Word[] = data.wordsData[line]!;
        if (this.splitByGrapheme || (!words.some(({ isJoined }) => isJoined) && !hasJoinedLetters(this))) return _wrapLine.call(this, line, width, data);
        const longest = data.largestWordWidth - this._getWidthOfCharSpacing();
        this.dynamicMinWidth = Math.max(this.dynamicMinWidth, longest);
        return fillRows(this, line, words, Math.max(width, longest));
      },

      /** Where no space ends a line, the next one begins at the same place of the text. */
      missingNewlineOffset(this: Box, line: number, skipWrapping?: boolean) {
        const [place, next] = [this._styleMap[line]!, this._styleMap[line + 1]];
        const goesOn = !skipWrapping && next?.line === place.line && next.offset === place.offset + this._textLines[line]!.length;
        return goesOn ? 0 : missingNewlineOffset.call(this, line, skipWrapping);
      },
    });
  },
};

function measure(text: Box, letters: string[], line: number, start: number): Word[] {
  const widths = letters.map((letter, index) => text._getGraphemeBox(letter, line, start + index, letters[index - 1], true).kernedWidth);
  let at = 0;
  return wordParts(letters).map((word, index) => {
    const width = hasJoinedLetters(text) ? text._measureWord(word, line, start + at) : add(widths.slice(at, at + word.length));
    at += word.length;
    return { word, width, isJoined: index > 0 };
  });
}

/** A word that fits its box stays whole: the lines of stored texts break where they did. */
function joinIfFits(parts: Word[], room: number): Word[] {
  const width = add(parts.map((part) => part.width));
  return width > room ? parts : [{ word: parts.flatMap(({ word }) => word), width }];
}

const widest = (words: Word[]) => words.reduce((most, { width }) => Math.max(most, width), 0);

const add = (widths: number[]) => widths.reduce((sum, width) => sum + width, 0);

function fillRows(text: Box, line: number, words: Word[], room: number): string[][] {
  const rows: string[][] = [];
  const spacing = text._getWidthOfCharSpacing();
  let [start, end] = [0, 0];
  for (const [index, { word, width, isJoined }] of words.entries()) {
    const isFirst = rows.length === 0;
    const gap = isFirst || isJoined ? [] : [" "];
    // Some Arabic words move closer to the one before.
    const before = hasJoinedLetters(text) && words[index - 1];
    const added = before ? text._measureWord([...before.word, ...gap, ...word], line, start - before.word.length) - before.width : text._measureWord(gap, line, start) + width;
    const right = end + added;
    if (isFirst || right - spacing > room) {
      rows.push(word);
      end = width;
    } else {
      rows.push(rows.pop()!.concat(gap, word));
      end = right;
    }
    start += gap.length + word.length;
  }
  return rows;
}
