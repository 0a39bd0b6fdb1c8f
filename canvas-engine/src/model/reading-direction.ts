import { FabricText } from "fabric";
import { type Direction, directionOf } from "../util/reading-order";

type Text = FabricText & { storedDirection?: Direction };

/**
 * The library misplaces colours, lines under words and the caret in texts that it lays out from the right. To it, every text
 * runs from the left; the engine puts the letters in their order.
 */
Object.defineProperty(FabricText.prototype, "direction", {
  configurable: true,
  get: () => "ltr",
  set(this: Text, direction: Direction) {
    this.storedDirection = direction;
  },
});

/** What the text's record says: "ltr" for nearly all, whatever they read like. */
export const storedDirection = (text: FabricText): Direction => (text as Text).storedDirection ?? "ltr";

/** How a text, or one of its lines, reads. */
export const readingDirection = (text: FabricText, words = text.text): Direction =>
  storedDirection(text) === "rtl" ? "rtl" : (directionOf(words) ?? directionOf(text.text) ?? "ltr");
