import { FabricText } from "fabric";
import { fillInFrame, frameOf } from "./letter-gradient";

const { _renderTextDecoration } = FabricText.prototype;

/** The lines under, over and through words have the words' gradient, too: the object model would draw them in whatever colour came before. */
FabricText.prototype._renderTextDecoration = function (this: FabricText, ctx, line) {
  const { fill } = this;
  if (!fill || typeof fill === "string") return _renderTextDecoration.call(this, ctx, line);
  const paintAt = (letter?: Parameters<typeof frameOf>[0]) => {
    const placed = fillInFrame(this, frameOf(letter), { width: 0, height: 0 });
    return placed && typeof placed !== "string" && placed !== fill ? placed.toLive(ctx) : fill;
  };
  const paint = paintAt();
  const getValueOfPropertyAt = (row: number, letter: number, name: "fill") => {
    const value = this.getValueOfPropertyAt(row, letter, name);
    if (value !== fill) return value;
    // Each letter on a path has a piece of the line, which is turned with it.
    return this.path ? paintAt(this.__charBounds[row]?.[letter]) : paint;
  };
  _renderTextDecoration.call(Object.create(this, { getValueOfPropertyAt: { value: getValueOfPropertyAt } }) as FabricText, ctx, line);
};
