/*
 * Searches the text of an SVG file for what a cutting machine's software can't use. cricutReport
 * runs the text through RULES in order; a rule counts one kind of trouble, and a count above its
 * allowance becomes a problem with a message for people. The helpers below work on the raw text
 * and single tags, without building a document tree.
 */
import type { CricutProblem } from "@wenucraft/bridge";
import { TAGS } from "../svg/tags";

export interface CricutReport {
  problems: (CricutProblem & { count: number })[];
  /**
   * Counted even when below the limit, so that an export of several files can add them up.
   */
  paths: number;
  ok: boolean;
}

/** More than these the machine's software refuses. */
const MAX_PATHS = 5000;

/**
 * The "s" goes right after `what`, so callers pass the noun alone and append the rest: "2 pieces"
 * and then " of text".
 */
const several = (count: number, what: string) => `${count} ${what}${count === 1 ? "" : "s"}`;

/** What Design Space refuses or mishandles, in the order in which people are told. */
const RULES: { kind: string; count: (svg: string) => number; allowed?: number; message: (count: number) => string }[] = [
  {
    kind: "image",
    // Repeated as a pattern, it is one picture all the same.
    count: (svg) => new Set(Array.from(svg.matchAll(/<image\b[^>]*?\bhref="([^"]*)"/g), ([, source]) => source)).size,
    message: (count) => `${several(count, "picture")} — a Cricut cuts along outlines, and there is nothing to cut along in a photograph. Use Print then Cut for this design.`,
  },
  {
    kind: "clip",
    // One clip path and one mask are told as two elements of the same problem.
    count: (svg) => occurrences(svg, "<clipPath") + occurrences(svg, "<mask"),
    message: (count) => `${several(count, "clipped or masked element")} — Design Space refuses a file containing these. Flatten the mask, or use Print then Cut.`,
  },
  {
    kind: "gradient",
    count: (svg) => occurrences(svg, "<linearGradient") + occurrences(svg, "<radialGradient"),
    message: (count) => `${several(count, "gradient")} — a cut is one solid colour, so a gradient has no meaning and Design Space drops it.`,
  },
  {
    kind: "stroke",
    // Stroke and fill have to be judged together within one tag, which counting a piece of text
    // can't do. `match` answers null when it finds no tag, hence the empty list.
    count: (svg) => (svg.match(TAGS) ?? []).filter(isEmptyOutline).length,
    message: (count) => `${several(count, "outline")} with no fill — Design Space handles these inconsistently. Give the shape a fill colour.`,
  },
  {
    kind: "text",
    // Misspelt texts have a rule of their own. Taking them off here keeps one text from being
    // reported twice: of two texts with one misspelt, each rule counts 1.
    count: (svg) => occurrences(svg, "<text") - misspelt(svg),
    message: (count) =>
      `${several(count, "piece")} of text in a font this app has no file for, so it could not be turned into outlines — Design Space has no copy either and will import nothing. Use a font from the library, or Print then Cut.`,
  },
  {
    kind: "spelling",
    count: misspelt,
    message: (count) =>
      `${several(count, "piece")} of text that would be misspelt as outlines — Design Space has no copy of the font and will import nothing. Use another font, or Print then Cut.`,
  },
  {
    kind: "paths",
    count: (svg) => occurrences(svg, "<path"),
    allowed: MAX_PATHS,
    message: (count) => `${count} paths, and Design Space refuses more than ${MAX_PATHS}. Simplify the design, or use Print then Cut.`,
  },
];

/** Looks through a cut file for everything that can't be cut. */
export function cricutReport(svg: string): CricutReport {
  // Without an `allowed`, a single find is a problem. With 5000 allowed, 5000 paths pass and 5001
  // are reported.
  const problems = RULES.flatMap(({ kind, count, allowed = 0, message }) => {
    const found = count(svg);
    return found > allowed ? [{ kind, count: found, message: message(found) }] : [];
  });
  return { problems, paths: occurrences(svg, "<path"), ok: problems.length === 0 };
}

function misspelt(svg: string): number {
  return (svg.match(/<text [^>]*class="misspelt-as-shapes"/g) ?? []).length;
}

/**
 * Splitting at n places gives n + 1 pieces. The search is for the start of a tag, so closing tags
 * such as "</text>" don't count.
 */
const occurrences = (svg: string, text: string) => svg.split(text).length - 1;

function isEmptyOutline(tag: string): boolean {
  const stroke = paint(tag, "stroke");
  // A shape that names no fill counts as filled, as SVG paints it black by default. A fill at
  // opacity 0 is as empty as "none".
  const isEmpty = paint(tag, "fill") === "none" || Number(paint(tag, "fill-opacity") ?? 1) === 0;
  return isEmpty && stroke !== null && stroke !== "none";
}

/** As the style has it, else the attribute. */
function paint(tag: string, name: string): string | null {
  const style = /\sstyle="([^"]*)"/.exec(tag)?.[1] ?? "";
  // The name must follow the start or a semicolon and be followed by a colon, so "fill" doesn't
  // pick up "fill-opacity" or "fill-rule". With style="fill: red" and fill="none", the answer is
  // "red".
  const value = new RegExp(`(?:^|;)\\s*${name}\\s*:([^;]*)`).exec(style)?.[1] ?? new RegExp(`\\s${name}="([^"]*)"`).exec(tag)?.[1];
  return value?.trim() ?? null;
}
