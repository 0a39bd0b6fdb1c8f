import { model, registerHooks, withProps } from "@wenucraft/canvas-engine";
import { toSVG } from "./svg/to-svg";

interface BadColour {
  ctor: string | undefined;
  type: unknown;
  hasToLive: boolean;
  name: unknown;
  src: string;
  keys: string[];
}

/** For a developer's console: colours of the drawn page that are no colours, and what writing it as SVG fails with. */
export function diagSvg(): { bad: BadColour[]; err: string | null } {
  const bad: BadColour[] = [];
  const parser = model.Color.prototype as unknown as { _tryParsingColor(color: unknown): unknown };
  const parse = parser._tryParsingColor;
  const record = function (this: unknown, color: unknown) {
    if (typeof color === "string") return parse.call(this, color);
    bad.push(describe(Object(color)));
    return parse.call(this, "rgba(0,0,0,0)");
  };
  return withProps(parser, { _tryParsingColor: record }, () => {
    try {
      toSVG();
      return { bad, err: null };
    } catch (reason) {
      return { bad, err: reason instanceof Error ? reason.message : String(reason) };
    }
  });
}

const describe = (value: Record<string, unknown>): BadColour => ({
  ctor: value.constructor?.name,
  type: value["type"],
  hasToLive: typeof value["toLive"] === "function",
  name: value["name"],
  src: String(value).replace(/\s+/g, " ").slice(0, 120),
  keys: Object.keys(value).slice(0, 10),
});

/** For a developer's console: which of these kinds of elements have a class, "function" or "undefined". */
export function klassProbe(types: string[]): Record<string, string> {
  registerHooks();
  return Object.fromEntries(types.map((type) => [type, model.classRegistry.has(type) ? "function" : "undefined"]));
}
