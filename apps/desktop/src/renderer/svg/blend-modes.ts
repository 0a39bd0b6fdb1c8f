import type { model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { overrideSvg, type Undo, undoAll } from "./overrides";

type FabricObject = model.FabricObject;

const SAME_NAME = [
  "multiply", "screen", "overlay", "darken", "lighten", "color-dodge", "color-burn", "hard-light", "soft-light",
  "difference", "exclusion", "hue", "saturation", "color", "luminosity",
] as const satisfies GlobalCompositeOperation[];

/** From a canvas's way of blending to that of a style sheet. */
export const CSS_BLEND: ReadonlyMap<string, string> = new Map([...SAME_NAME.map((name) => [name, name] as const), ["lighter", "plus-lighter"]]);

/** Elements blend with what lies below them. */
export const blendInSvg = (objects: FabricObject[]): Undo =>
  undoAll(visibleObjects(objects).filter(blends).map((object) => overrideSvg(object, "blending", (own) => blended(object, own()))));

/** What is written of an element, blending as the element does. Its shadows and outlines have done so one by one: together, they would blend with each other first. */
export function blended({ globalCompositeOperation }: FabricObject, svg: string): string {
  const mode = CSS_BLEND.get(globalCompositeOperation);
  const start = `<g style="${mode === "plus-lighter" ? NEAREST_TO_LIGHT : ""}mix-blend-mode:${mode}">`;
  return !mode || svg.startsWith(start) ? svg : `${start}${svg}</g>\n`;
}

/** For programs that can't add light: fireworks on black would be a black box there. Of two modes, each takes the last one it knows. */
const NEAREST_TO_LIGHT = "mix-blend-mode:screen;";

export const blends = ({ globalCompositeOperation }: FabricObject): boolean => CSS_BLEND.has(globalCompositeOperation);

/** Elements may leave holes in what lies below them, once the page has no colour to show through. */
export const cutsIntoPage = (objects: FabricObject[]): boolean =>
  visibleObjects(objects).some(({ globalCompositeOperation: operation }) => operation !== "source-over" && !CSS_BLEND.has(operation));
