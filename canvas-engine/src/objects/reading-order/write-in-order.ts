import { FabricText } from "../../model";
import type { Hook } from "../../util/install-once";
import { type Direction, directionsOf, inOrderOfSight, readsBothWays } from "../../util/reading-order";
import { inSight } from "./draw-in-order";
import { hasOwnOrder, lineDirection, type Stretch, type Text as Measured } from "./stretches";

/** What the object model keeps to itself. */
type Text = Measured & {
  _setSVGTextLineText(spans: string[], line: number, left: number, top: number): void;
  _setSVGTextLineBg(rects: string[], line: number, left: number, top: number): void;
  _createTextCharSpan(letters: string, style: object, left: number, top: number, box: Stretch): string;
  _wrapSVGTextAndBg(parts: { textSpans: string[]; textBgRects: string[] }): string[];
};

/** Hebrew and Arabic texts read in SVG files as they do on the page, whichever program opens them. */
export const WriteInOrderHook: Hook = {
  hook() {
    const texts = FabricText.prototype as Text;
    const { _setSVGTextLineText, _setSVGTextLineBg, _wrapSVGTextAndBg } = texts;
    Object.assign(texts, {
      _setSVGTextLineText(this: Text, spans, line, left, top) {
        if (!hasOwnOrder(this)) return _setSVGTextLineText.call(this, spans, line, left, top);
        const parts: string[] = [];
        _setSVGTextLineText.call(withMarks(this, line), parts, line, left, top);
        // One entry a line, for what wraps them.
        spans.push(parts.join(""));
      },
      _setSVGTextLineBg(this: Text, rects, line, left, top) {
        _setSVGTextLineBg.call(inSight(this, [line]), rects, line, left, top);
      },
      _wrapSVGTextAndBg(this: Text, parts) {
        if (!hasOwnOrder(this)) return _wrapSVGTextAndBg.call(this, parts);
        // An SVG text has one direction, and in some programs a line changes the order of the next.
        const lines = readsBothWays(this.text) ? parts.textSpans : [parts.textSpans.join("")];
        const written = lines.flatMap((line, index) => {
          if (!line) return [];
          const text = Object.create(this, { direction: { value: lineDirection(this, index) } }) as Text;
          return _wrapSVGTextAndBg.call(text, { textSpans: [line], textBgRects: [] });
        });
        // By its left end: some viewers misjudge where a turned text that is placed by its right one begins.
        return [parts.textBgRects.join(""), ...written.map((part) => (part === 'direction="rtl" ' ? `${part}text-anchor="end" ` : part))];
      },
    } satisfies Partial<Text>);
  },
};

/** The text as it is written: with invisible marks where programs would put signs and numbers elsewhere. */
function withMarks(text: Text, line: number): Text {
  const { _createTextCharSpan, _textLines: lines } = text;
  const write: Text["_createTextCharSpan"] = function (this: Text, letters, style, left, top, box) {
    const isWhole = box.letters.length === lines[line]!.length && box.direction === lineDirection(text, line);
    return _createTextCharSpan.call(this, isWhole ? numbersInSight(letters, box.direction) : marked(letters, box.direction), style, left, top, box);
  };
  return Object.create(inSight(text, [line]), { _createTextCharSpan: { value: write } }) as Text;
}

/** Signs and numbers at the end of a part would follow what is written beside it, and Arabic letters would join it. */
function marked(letters: string, direction: Direction): string {
  const isArabic = /\p{Script=Arabic}/u.test(letters);
  if (!isArabic && /^\p{L}+$/u.test(letters)) return letters;
  const mark = (isArabic ? "\u200c" : "") + (direction === "rtl" ? "\u200f" : "\u200e");
  return mark + letters + mark;
}

/** In an English line, a number after Hebrew words stands to their left. Not every program knows: there it is written first. */
function numbersInSight(line: string, direction: Direction): string {
  if (direction === "rtl") return line;
  const { levels } = directionsOf(line, direction);
  const parts: { letters: string; level: number }[] = [];
  line.split("").forEach((unit, at) => {
    const last = parts.at(-1);
    if (last?.level === levels[at]) last.letters += unit;
    else parts.push({ letters: unit, level: levels[at]! });
  });
  if (parts.every(({ level }) => level < 2)) return line;
  return inOrderOfSight(parts).map(({ letters, level }) => marked(letters, level % 2 ? "rtl" : "ltr")).join("");
}
