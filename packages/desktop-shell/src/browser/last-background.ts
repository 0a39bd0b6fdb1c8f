import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Colour } from "../types";

const fileIn = (profile: string) => join(profile, "background");

/** The colour that the window had when it was last seen: the next one opens in it. */
export function lastBackground(profile: string): Colour | undefined {
  try {
    return opaque(readFileSync(fileIn(profile), "utf8"));
  } catch {
    return undefined;
  }
}

export function rememberBackground(profile: string, colour: string): void {
  if (!opaque(colour)) return;
  try {
    writeFileSync(fileIn(profile), colour);
  } catch {
    // A full disk: the next window opens in another colour.
  }
}

function opaque(text: string): Colour | undefined {
  const parts = text.split(",").map(Number);
  return parts.length === 3 && parts.every(Number.isInteger) ? (parts as Colour) : undefined;
}
