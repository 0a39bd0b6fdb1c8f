import { readFileSync } from "node:fs";
import { repeatsTooMuch } from "@wenucraft/design-format";

/** What took a person seconds to open, and is in their designs, stays in them. */
const MOST_PARTS = 1_000_000;
const MOST_GROWTH = 10;

const known = new Map<string, boolean>();

/** Whether a page that shows this file of the library would never answer again. Stored files don't change. */
export function isEndlessDrawing(path: string): boolean {
  if (!/\.svg$/i.test(path)) return false;
  const answer = known.get(path) ?? isEndless(readFileSync(path));
  known.set(path, answer);
  return answer;
}

export const isEndless = (svg: Uint8Array): boolean => repeatsTooMuch(svg, MOST_PARTS, MOST_GROWTH);
