import { inQuietFrame, model } from "@wenucraft/canvas-engine";
import { drawingAt } from "./drawing-at";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

const SHAPES = "path, rect, circle, ellipse, line, polygon, polyline";
const PAINTS = ["fill", "stroke"] as const;

/**
 * The drawing at this address, with how opaque its shapes are written into their gradients. Beside a gradient, usual PDF viewers forget
 * it, or count it twice: the soft shadow beneath a symbol turns black. Null if no gradient needs it.
 */
export async function fadedGradients(address: string): Promise<string | null> {
  const drawing = await drawingAt(address);
  if (!drawing?.querySelector("stop")) return null;
  return inQuietFrame(drawing, () => {
    // All is read before anything changes: each time, the browser would work out every style anew.
    const changes = [...drawing.querySelectorAll<SVGElement>(SHAPES)].flatMap(fadesOf);
    changes.forEach((change, index) => change(index));
    return changes.length > 0 ? new XMLSerializer().serializeToString(drawing) : null;
  });
}

/** What gives the shape gradients of its own; each is told its number. */
function fadesOf(shape: SVGElement): ((index: number) => void)[] {
  const painted = PAINTS.filter((paint) => getComputedStyle(shape)[paint] !== "none");
  return painted.flatMap((paint) => {
    const gradient = gradientCalled(/^url\("#([^"]+)/.exec(getComputedStyle(shape)[paint])?.[1], shape);
    if (!gradient) return [];
    // Two paints that lie on each other fade as one.
    const whole = painted.length === 1 ? opacityOf(shape, "opacity") : 1;
    const opacity = whole * opacityOf(shape, `${paint}-opacity`);
    const stops = stopsOf(gradient).map((stop) => [stop, opacityOf(stop, "stop-opacity") * opacity] as const);
    return (index) => {
      shape.style.translate = hairAside(index);
      if (opacity === 1) return;
      const faded = gradient.cloneNode(false) as SVGElement;
      faded.id = `faded-${index}`;
      for (const [stop, opacity] of stops) {
        const copy = stop.cloneNode(false) as SVGElement;
        copy.style.setProperty("stop-opacity", `${opacity}`);
        faded.append(copy);
      }
      gradient.after(faded);
      shape.style.setProperty(paint, `url(#${faded.id})`);
      shape.style.setProperty(`${paint}-opacity`, "1");
      if (whole < 1) shape.style.opacity = "1";
    };
  });
}

/**
 * A hair aside from its neighbours, a gradient is drawn by itself: or it would be as pale as an outline before it, and lose the opacity
 * of a group around it. Of three hairs, neighbours never get the same, though a shape may have two paints.
 */
const hairAside = (index: number) => `${(1 + (index % 3)) / 1000}px`;

/** The parts of a shape, too, lie in one place. */
export const gradientsApart = (objects: model.FabricObject[]): Undo =>
  undoAll(visibleObjects(objects).filter(({ group, fill, stroke }) => group && [fill, stroke].some((paint) => paint instanceof model.Gradient)).map((part, index) => {
    const own = part.getSvgStyles;
    return override(part, "getSvgStyles", (skipShadow) => `${own.call(part, skipShadow)} translate: ${hairAside(index)};`);
  }));

const opacityOf = (element: Element, name: string) => Number(getComputedStyle(element).getPropertyValue(name));

function gradientCalled(id: string | undefined, { ownerDocument }: Element): Element | null {
  const found = id ? ownerDocument.getElementById(id) : null;
  return found?.localName.endsWith("Gradient") ? found : null;
}

/** Its own, or those of the one that it refers to. */
function stopsOf(gradient: Element, depth = 0): Element[] {
  const own = [...gradient.children].filter(({ localName }) => localName === "stop");
  const link = gradient.getAttributeNS("http://www.w3.org/1999/xlink", "href") ?? gradient.getAttribute("href");
  const next = own.length === 0 && depth < 9 ? gradientCalled(link?.slice(1), gradient) : null;
  return next ? stopsOf(next, depth + 1) : own;
}
