import type { FabricText } from "fabric";
import { type Direction, directionOf } from "../util/reading-order";

/** How a text reads, whatever its record says: "ltr" for nearly all. */
export const readingDirection = (text: FabricText, words = text.text): Direction =>
  text.direction === "rtl" ? "rtl" : (directionOf(words) ?? "ltr");
