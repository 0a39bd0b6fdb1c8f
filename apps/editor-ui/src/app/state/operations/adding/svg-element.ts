import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../editing/editing";

/** What `checkDrawing` has read last, for the one who places it: a large drawing takes seconds. */
let waiting: { url: string; element: PageObject } | null = null;

/** Fails with a sentence for the person if there is nothing to draw. */
export async function checkDrawing(url: string, name: string): Promise<void> {
  waiting = { url, element: await readElement(url, name) };
}

/** The drawing as one element: a single part stays itself, several become a group. */
export async function svgElement(url: string, name: string): Promise<PageObject> {
  const ready = waiting?.url === url ? waiting.element : null;
  waiting = null;
  return ready ?? readElement(url, name);
}

async function readElement(url: string, name: string): Promise<PageObject> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`could not load ${name}`);
  const { objects, options } = await model.loadSVGFromString(await withoutLostPictures(await response.text()));
  const parts = objects.filter((part) => part !== null);
  // An outline that nobody sees would keep the drawing half a unit off the page's edge.
  for (const part of parts) if (!isDrawn(part.stroke)) part.set({ strokeWidth: 0 });
  if (parts.length === 0) throw new Error(`${name} has no shapes in it`);
  return model.util.groupSVGElements(parts, options) as PageObject;
}

const isDrawn = (paint: unknown) => Boolean(paint) && paint !== "none" && paint !== "transparent";

/** Outlines keep their width while an element is resized: what the file meant by it is for its own size. */
export function growOutlines(drawing: PageObject, scale: number): void {
  for (const part of drawing instanceof model.Group ? drawing.getObjects() : [drawing]) part.set({ strokeWidth: part.strokeWidth * scale });
}

const XLINK = "http://www.w3.org/1999/xlink";

/** The object model fails over a picture that doesn't load. One that is only linked to lies in a file that nobody has added. */
async function withoutLostPictures(svg: string): Promise<string> {
  const drawing = new DOMParser().parseFromString(svg.trim(), "text/xml");
  for (const picture of drawing.querySelectorAll("image")) {
    const source = picture.getAttributeNS(XLINK, "href") || picture.getAttribute("href") || "";
    const isThere = source.startsWith("data:") && (await model.util.loadImage(source).then(() => true, () => false));
    if (!isThere) picture.remove();
  }
  return new XMLSerializer().serializeToString(drawing);
}
