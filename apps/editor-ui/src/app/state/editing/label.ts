import type { PageObject } from "./editing";
import { isText } from "./texts";

const LONGEST = 32;

/** What an element is called in lists: its words, else its name, else its kind. */
export function labelFor(object: PageObject): string {
  if (object.excludeFromExport) return "Print edge";
  const words = isText(object) ? object.text.replace(/\s+/g, " ").trim() : "";
  return (words || object.zunName || "").slice(0, LONGEST) || object.zunElementType || object.type || "element";
}
