import type { ElementStyles } from "@wenucraft/canvas-engine";
import type { PageObject } from "./editing";

/** Writes into an element's own style settings; what has no value is dropped. The record is replaced, never changed: undo steps may share it. */
export function writeZun(object: PageObject, patch: ElementStyles): void {
  const merged = Object.entries({ ...object.zunStyles, ...patch }).filter(([, value]) => value !== undefined);
  object.set({ zunStyles: Object.fromEntries(merged) });
}

/** The first of these that is a number; stored ones may be texts. */
export function numberOf(...values: unknown[]): number | undefined {
  return values.filter((value) => value !== null && value !== "" && value !== undefined).map(Number).find(Number.isFinite);
}
