import { type BesideLetters, FabricText, hasBesideLetters, Textbox } from "../../model";
import type { Hook } from "../../util/install-once";
import { areOneWord, hasJoinedLetters, hasOwnOrder, lineWidth, renderingOf, type Stretch, stretchesOf, type Text, wordWidth } from "./stretches";

/** Hebrew and Arabic texts show their colours, and the lines under their words, where the letters stand. */
export const DrawInOrderHook: Hook = {
  hook() {
    const texts = FabricText.prototype as Text;
    const { _getGraphemeBox, measureLine, _renderChars, _renderTextLinesBackground, _renderTextDecoration } = texts;
    Object.assign(texts, {
      _getGraphemeBox(this: Text, letter, line, column, before, ...more) {
        const box = _getGraphemeBox.call(this, letter, line, column, before, ...more);
        if (this.charSpacing === 0 || !areOneWord(before, letter)) return box;
        const room = this._getWidthOfCharSpacing();
        return { ...box, width: box.width - room, kernedWidth: box.kernedWidth - room };
      },
      measureLine(this: Text, line) {
        const measured = measureLine.call(this, line);
        if (!hasJoinedLetters(this)) return measured;
        const [width, room] = [lineWidth(this, line), this._getWidthOfCharSpacing()];
        // Justified lines are filled by what their letters leave.
        for (const letter of this.__charBounds[line]!) letter.kernedWidth *= (width + room) / (measured.width + room || 1);
        return { ...measured, width };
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
    } satisfies Partial<Text>);

    const { _measureWord } = Textbox.prototype;
    Textbox.prototype._measureWord = function (this: Textbox & Text, letters, line, column = 0) {
      return hasJoinedLetters(this) ? wordWidth(this, letters, line, column) : _measureWord.call(this, letters, line, column);
    };
  },
};

/** Most texts have no lines under their words: nothing is measured for these. */
const inSightWith = (look: BesideLetters, text: Text): Text => (hasBesideLetters(text, look) ? inSight(text) : text);

/** The text as the object model is to draw it: each stretch counts as a letter, and the letters stand in the order in which they are seen. */
export function inSight(text: Text, lines = text._textLines.map((_, line) => line)): Text {
  if (!hasOwnOrder(text)) return text;
  const seen: Stretch[][] = [];
  for (const line of lines) {
    // The object model measures a line when it first needs to: that must not be the one in sight.
    text.getLineWidth(line);
    seen[line] = stretchesOf(text, line);
  }
  const { _getStyleDeclaration: styleOf, _renderChar } = text;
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
      ctx.textRendering = renderingOf(text);
      _renderChar.call(this, method, ctx, line, index, ...rest);
      ctx.restore();
    },
  };
  return Object.create(text, Object.getOwnPropertyDescriptors(own)) as Text;
}
