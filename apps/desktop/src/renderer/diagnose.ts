import { model, registerHooks } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./svg/members";
import { toSVG } from "./svg/to-svg";

interface BadPaint {
  ctor: string | undefined;
  type: unknown;
  hasToLive: boolean;
  name: unknown;
  src: string;
  keys: string[];
}

/** For a developer's console: paints of the drawn page that are no paints, and what writing it as SVG fails with. */
export function diagSvg(): { bad: BadPaint[]; err: string | null } {
  const paints = visibleObjects(globalThis.orvaneCanvas?.getObjects() ?? []).flatMap(({ fill, stroke, shadow }) => [fill, stroke, shadow?.color] as unknown[]);
  const bad = paints.filter((paint) => typeof paint === "object" && paint !== null).map((paint) => describe(paint as Record<string, unknown>)).filter(({ hasToLive }) => !hasToLive);
  try {
    toSVG();
    return { bad, err: null };
  } catch (reason) {
    return { bad, err: reason instanceof Error ? reason.message : String(reason) };
  }
}

const describe = (value: Record<string, unknown>): BadPaint => ({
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
