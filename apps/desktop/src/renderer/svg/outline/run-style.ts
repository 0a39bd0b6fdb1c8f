/** The font of a text or a part of it, as SVG markup gives it. */
export interface RunStyle {
  family: string;
  /** The family and its fallbacks, as written. */
  stack: string;
  /** Pixels. */
  size: number;
  weight: string;
  italic: boolean;
  /** How far it stands above its line. */
  shift: number;
}

const PLAIN: RunStyle = { family: "", stack: "", size: 16, weight: "normal", italic: false, shift: 0 };

/** What belongs to the font and means nothing to a shape. */
export const FONT_PROPS: ReadonlySet<string> = new Set([
  "font-family", "font-size", "font-style", "font-weight", "text-decoration-thickness", "text-decoration-color",
  "white-space", "baseline-shift", "letter-spacing",
]);

export function runStyle(element: Element, parent: RunStyle = PLAIN): RunStyle {
  const styles = styleMap(element);
  // In a style, whatever follows a semicolon would be another setting, such as an address to open.
  const own = (name: string) => styles.get(name) ?? element.getAttribute(name)?.split(";")[0];
  const stack = own("font-family");
  const slant = own("font-style");
  return {
    family: stack === undefined ? parent.family : firstFamily(stack),
    stack: stack ?? parent.stack,
    size: parseFloat(own("font-size") ?? "") || parent.size,
    weight: own("font-weight") ?? parent.weight,
    italic: slant === undefined ? parent.italic : /italic|oblique/.test(slant),
    shift: parseFloat(own("baseline-shift") ?? "") || 0,
  };
}

function styleMap(element: Element): Map<string, string> {
  const pairs = (element.getAttribute("style") ?? "").split(";").flatMap((pair) => {
    const colon = pair.indexOf(":");
    return colon > 0 ? [[pair.slice(0, colon).trim(), pair.slice(colon + 1).trim()] as const] : [];
  });
  return new Map(pairs);
}

/** An element's style without what belongs to the font. */
export const paintOnly = (element: Element): string =>
  [...styleMap(element)].filter(([name]) => !FONT_PROPS.has(name)).map(([name, value]) => `${name}: ${value}`).join("; ");

export const unquoted = (name: string) => name.trim().replace(/^["']|["']$/g, "");

export const firstFamily = (stack: string): string => unquoted(stack.split(",")[0]!);

export const fallbacksOf = (stack: string): string => stack.split(",").slice(1).map((name) => name.trim()).filter(Boolean).join(", ") || "serif";
