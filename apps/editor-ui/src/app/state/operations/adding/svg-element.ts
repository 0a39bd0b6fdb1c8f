import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../editing/editing";
import { readDrawing } from "./drawing/read-drawing";

/** What `checkDrawing` has read last, for the one who places it: a large drawing takes seconds. */
let waiting: { url: string; drawn: DrawnElement } | null = null;

interface DrawnElement {
  element: PageObject;
  /** A sentence for the person, if not all of the drawing can be shown. */
  note: string | null;
}

/** Fails with a sentence for the person if there is nothing to draw. */
export async function checkDrawing(url: string, name: string): Promise<void> {
  waiting = { url, drawn: await readElement(url, name) };
}

/** The drawing as one element: a single part stays itself, several become a group. */
export async function svgElement(url: string, name: string): Promise<DrawnElement> {
  const ready = waiting?.url === url ? waiting.drawn : null;
  waiting = null;
  return ready ?? readElement(url, name);
}

async function readElement(url: string, name: string): Promise<DrawnElement> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`could not load ${name}`);
  const { parts, missing } = await readDrawing(await response.text());
  const [part, ...others] = parts;
  if (!part) throw new Error(`${name} has no shapes in it`);
  // An outline that grows with its drawing is no outline that a person gives the element.
  const note = missing.length > 0 ? `${name} was added without its ${missing.join(" and ")}${hintFor(missing)}` : null;
  return { element: others.length === 0 && part instanceof model.Path && !part.stroke ? part : new model.Group(parts), note };
}

/** The browser draws pictures, and knows arrowheads. The line beside Save has room for few words. */
const hintFor = (missing: string[]) => (missing.join() === "arrowheads" ? ": “Image” keeps them" : ", which designs can't show");
