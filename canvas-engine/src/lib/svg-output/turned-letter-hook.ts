import { FabricText } from "../../model";
import type { Hook } from "../../util/install-once";

interface LetterWriter {
  _createTextCharSpan(...letter: unknown[]): string;
}

/** The object model leaves out the space between a letter's turn and its style, and no reader of XML takes such a file. */
export const SvgTurnedLetterHook: Hook = {
  hook() {
    const texts = FabricText.prototype as unknown as LetterWriter;
    const { _createTextCharSpan } = texts;
    texts._createTextCharSpan = function (...letter) {
      return _createTextCharSpan.apply(this, letter).replace('"style="', '" style="');
    };
  },
};
