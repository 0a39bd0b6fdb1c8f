import { FabricText } from "../model";
import type { Hook } from "../util/install-once";

type Text = FabricText & {
  _measureLine(line: number): { width: number; numOfSpaces: number };
  __charBounds: { left: number; width: number; kernedWidth: number }[][];
};

/**
 * Arabic letters are much narrower where they join the one before. Counted alone at the beginning of each part of a line
 * that has a colour of its own, they would push the parts over each other.
 */
export const JoinedLettersHook: Hook = {
  hook() {
    const { _measureLine } = FabricText.prototype as Text;
    (FabricText.prototype as Text)._measureLine = function (line) {
      const measured = _measureLine.call(this, line);
      if (this.direction !== "rtl") return measured;
      let left = 0;
      for (const letter of this.__charBounds[line]!) {
        Object.assign(letter, { left, width: letter.kernedWidth });
        left += letter.kernedWidth;
      }
      return measured;
    };
  },
};
