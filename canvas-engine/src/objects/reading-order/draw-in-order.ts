import { FabricText, readingDirection } from "../../model";
import type { Hook } from "../../util/install-once";
import { areOneWord, hasOwnOrder, type Stretch, stretchesOf, type Text } from "./stretches";

/** What the object model keeps to itself. */
interface Writer {
  _setSVGTextLineText(spans: string[], line: number, left: number, top: number): void;
  _setSVGTextLineBg(rects: string[], line: number, left: number, top: number): void;
  _createTextCharSpan(letters: string, style: object, left: number, top: number, box: Stretch): string;
  _wrapSVGTextAndBg(parts: object): string[];
}

/** Hebrew and Arabic texts show their colours, and the lines under their words, where the letters stand. */
export const DrawInOrderHook: Hook = {
  hook() {
    const texts = FabricText.prototype as unknown as Text & Writer;
    const { _getGraphemeBox, _renderChars, _renderTextLinesBackground, _renderTextDecoration, _setSVGTextLineText, _setSVGTextLineBg, _wrapSVGTextAndBg } = texts;
    Object.assign(texts, {
      _getGraphemeBox(this: Text, letter, line, column, before, ...more) {
        const box = _getGraphemeBox.call(this, letter, line, column, before, ...more);
        if (this.charSpacing === 0 || !areOneWord(before, letter)) return box;
        const room = this._getWidthOfCharSpacing();
        return { ...box, width: box.width - room, kernedWidth: box.kernedWidth - room };
      },
      _renderChars(this: Text, method, ctx, letters, left, top, line) {
        const seen = inSight(this, [line]);
        _renderChars.call(seen, method, ctx, seen === this ? letters : seen._textLines[line]!, left, top, line);
      },
      _renderTextLinesBackground(this: Text, ctx) {
        _renderTextLinesBackground.call(inSightWith("textBackgroundColor", this), ctx);
      },
      _renderTextDecoration(this: Text, ctx, kind) {
        _renderTextDecoration.call(inSightWith(kind, this), ctx, kind);
      },
      _setSVGTextLineText(this: Text, spans, line, left, top) {
        _setSVGTextLineText.call(inSight(this, [line]), spans, line, left, top);
      },
      _setSVGTextLineBg(this: Text, rects, line, left, top) {
        _setSVGTextLineBg.call(inSight(this, [line]), rects, line, left, top);
      },
      _wrapSVGTextAndBg(this: Text, parts) {
        const direction = hasOwnOrder(this) ? readingDirection(this) : "ltr";
        const written = _wrapSVGTextAndBg.call(Object.create(this, { direction: { value: direction } }), parts);
        // By its left end: some viewers misjudge where a turned text that is placed by its right one begins.
        return written.map((part) => (part === 'direction="rtl" ' ? `${part}text-anchor="end" ` : part));
      },
    } satisfies Partial<Text & Writer>);
  },
};

/** Most texts have no lines under their words: nothing is measured for these. */
const inSightWith = (look: "textBackgroundColor" | "underline" | "linethrough" | "overline", text: Text): Text =>
  text[look] || text.styleHas(look) ? inSight(text) : text;

/** The text as the object model is to draw it: each stretch counts as a letter, and the letters stand in the order in which they are seen. */
function inSight(text: Text, lines = text._textLines.map((_, line) => line)): Text {
  if (!hasOwnOrder(text)) return text;
  const seen: Stretch[][] = [];
  for (const line of lines) seen[line] = stretchesOf(text, line);
  const { _getStyleDeclaration: styleOf, _renderChar } = text;
  const { _createTextCharSpan } = text as unknown as Writer;
  const own = {
    _textLines: seen.map((stretches) => stretches.map(({ shown }) => shown)),
    __charBounds: seen,
    // Each is drawn by itself.
    charSpacing: 1,
    _getWidthOfCharSpacing: () => 0,
    _getStyleDeclaration: (line: number, index: number) => styleOf.call(text, line, seen[line]?.[index]?.at ?? index),
    _renderChar(this: Text, ...[method, ctx, line, index, ...rest]: Parameters<Text["_renderChar"]>) {
      ctx.save();
      ctx.direction = seen[line]![index]!.direction;
      ctx.textAlign = "left";
      _renderChar.call(this, method, ctx, line, index, ...rest);
      ctx.restore();
    },
    _createTextCharSpan(this: Writer, letters: string, style: object, left: number, top: number, box: Stretch) {
      const shown = box.direction === readingDirection(text) ? letters : turned(letters, box.direction);
      return _createTextCharSpan.call(this, shown, style, left, top, box);
    },
  };
  return Object.create(text, Object.getOwnPropertyDescriptors(own)) as Text;
}

/** Signs at the end of such words would go to the wrong one without an invisible mark beyond them. */
function turned(letters: string, direction: Stretch["direction"]): string {
  if (/^[\p{L}\p{N}]+$/u.test(letters)) return letters;
  const mark = direction === "rtl" ? "\u200f" : "\u200e";
  return mark + letters + mark;
}
