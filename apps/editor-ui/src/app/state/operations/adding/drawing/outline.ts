type Lengths = Record<string, { baseVal: SVGLength }>;

/** A shape's outline as path data, in its own units; null for what isn't a shape. */
export function outlineOf(element: Element): string | null {
  const length = (name: string) => (element as unknown as Lengths)[name]!.baseVal.value;
  switch (element.localName) {
    case "path":
      return element.getAttribute("d");
    case "line":
      return `M${length("x1")} ${length("y1")}L${length("x2")} ${length("y2")}`;
    case "polyline":
      return throughPoints(element);
    case "polygon":
      return `${throughPoints(element)}Z`;
    case "circle":
      return ellipse(length("cx"), length("cy"), length("r"), length("r"));
    case "ellipse":
      return ellipse(length("cx"), length("cy"), length("rx"), length("ry"));
    case "rect": {
      // A radius that isn't given is like the other one.
      const [rx, ry] = ["rx", "ry"].map((name, at, both) => length(element.hasAttribute(name) ? name : both[1 - at]!)) as [number, number];
      return rectangle(length("x"), length("y"), length("width"), length("height"), rx, ry);
    }
    default:
      return null;
  }
}

const throughPoints = (element: Element) => `M${Array.from((element as SVGPolylineElement).points, ({ x, y }) => `${x} ${y}`).join("L")}`;

const ellipse = (x: number, y: number, rx: number, ry: number) => `M${x + rx} ${y}a${rx} ${ry} 0 0 1 ${-2 * rx} 0a${rx} ${ry} 0 0 1 ${2 * rx} 0Z`;

function rectangle(x: number, y: number, width: number, height: number, rx: number, ry: number): string {
  if (!rx || !ry) return `M${x} ${y}h${width}v${height}h${-width}Z`;
  const [across, down] = [Math.min(rx, width / 2), Math.min(ry, height / 2)];
  const corner = (toX: number, toY: number) => `a${across} ${down} 0 0 1 ${toX} ${toY}`;
  const [top, side] = [width - 2 * across, height - 2 * down];
  return `M${x + across} ${y}h${top}${corner(across, down)}v${side}${corner(-across, down)}h${-top}${corner(-across, -down)}v${-side}${corner(across, -down)}Z`;
}
