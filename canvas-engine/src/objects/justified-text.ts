import { FabricText, readingDirection, Textbox } from "../model";
import type { Hook } from "../util/install-once";

type Text = FabricText & { _setSVGTextLineText(spans: string[], line: number, left: number, top: number): void };

const { _renderChars, _setSVGTextLineText, enlargeSpaces } = FabricText.prototype as Text;

/** Justified lines are drawn word by word, and each word begins with the look of the space before it: a letter of its own colour there would lose it. */
export const JustifiedTextHook: Hook = {
  hook() {
    Object.assign(FabricText.prototype, {
      _renderChars(this: Text, ...line: Parameters<Text["_renderChars"]>) {
        _renderChars.apply(spacesLikeNextLetter(this), line);
      },
      _setSVGTextLineText(this: Text, ...line: Parameters<Text["_setSVGTextLineText"]>) {
        _setSVGTextLineText.apply(spacesLikeNextLetter(this), line);
      },
    });
    Object.assign(Textbox.prototype, {
      enlargeSpaces(this: Text) {
        if (this.zunStyles?.justified) this._set("textAlign", alignmentFor(this));
        enlargeSpaces.call(this);
      },
    });
  },
};

/** Plain "justify" fills every line. That spreads a title over its box, but tears the last line of a paragraph apart. */
function alignmentFor(text: Text) {
  if (text._textLines.length === text._unwrappedTextLines.length) return "justify";
  return readingDirection(text) === "rtl" ? "justify-right" : "justify-left";
}

/** The text as its lines are to be drawn. Nobody sees a space, so it may look like the letter that follows. */
function spacesLikeNextLetter(text: Text): Text {
  if (!text.textAlign.includes("justify")) return text;
  const styleOf: Text["_getStyleDeclaration"] = (line, index) => {
    const letters = text._textLines[line]!;
    let next = index;
    while (next < letters.length - 1 && /\s/.test(letters[next]!)) next += 1;
    return text._getStyleDeclaration(line, next);
  };
  return Object.create(text, { _getStyleDeclaration: { value: styleOf } }) as Text;
}
