import { isPicture, model, shadowOffset } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { numberOf } from "../../../editing/element-styles";

export interface StrokeLayer {
  color: string;
  width: number;
  /** From 0 to 1, as everywhere here. */
  opacity: number;
  enabled: boolean;
}

export interface ShadowLayer {
  color: string;
  x: number;
  y: number;
  blur: number;
  opacity: number;
  enabled: boolean;
}

export interface StrokeSummary {
  on: boolean;
  width: number;
  color: string;
  /** The address of the picture that it is painted with. */
  pattern: string | null;
}

export interface ShadowSummary {
  on: boolean;
  color: string;
  angle: number;
  distance: number;
  blur: number;
}

export interface GradientSummary {
  on: boolean;
  style: string;
  start: string;
  middle: string;
  end: string;
  /** Of a radial one, how far it spreads. */
  angle: number;
  /** Only pictures have one: it lies over them. */
  opacity: number | null;
}

/** The first stroke and the first shadow are the element's own; the lists hold them too, and all those behind them. */
export interface EffectsSummary {
  stroke: StrokeSummary | null;
  shadow: ShadowSummary;
  strokes: StrokeLayer[];
  shadows: ShadowLayer[];
  gradient: GradientSummary | null;
}

export function readEffects(object: PageObject): EffectsSummary {
  const stroke = canHaveStroke(object) ? readStroke(object) : null;
  return {
    stroke,
    shadow: readShadow(object),
    strokes: stroke ? readStrokes(object, stroke) : [],
    shadows: readShadows(object),
    gradient: canHaveGradient(object) ? readGradient(object) : null,
  };
}

/** A group made in the editor draws nothing itself: its members have colours and strokes of their own. */
const isMadeGroup = (object: PageObject) => object instanceof model.Group && !isPicture(object);

/** A line is its stroke. */
export const canHaveStroke = (object: PageObject) => object.type !== "line" && !isMadeGroup(object);
const canHaveGradient = (object: PageObject) => canHaveStroke(object) && (!(object instanceof model.FabricImage) || isPicture(object));

const colourOr = (fallback: string, ...colours: unknown[]) => (colours.find((colour) => typeof colour === "string" && colour) as string | undefined) ?? fallback;

/** A picture's outlines follow its edge, also where it is repeated. */
export const isOutlinedAsPicture = (object: PageObject) => isPicture(object) || object.type === "imagePattern";

/** They are stored in its own pixels: on the page, those of a large photo are small. */
export const outlineScale = (object: PageObject) => (isOutlinedAsPicture(object) && Math.abs(object.scaleX)) || 1;

const onPage = (width: number, scale: number) => Math.round(width * scale * 1000) / 1000;

function readStroke(object: PageObject): StrokeSummary {
  const { stroke, strokeWidth, zunStyles: styles = {} } = object;
  const own = numberOf(styles.strokeValue);
  return {
    // The lines of a drawn frame have no settings yet.
    on: styles.strokeChecked ?? (Boolean(stroke) && strokeWidth > 0),
    width: own === undefined ? (numberOf(strokeWidth) ?? 0) : onPage(own, outlineScale(object)),
    color: colourOr("#000000", styles.strokeColor, stroke),
    pattern: stroke instanceof model.Pattern ? addressOf(stroke) : null,
  };
}

const addressOf = ({ source }: model.Pattern): string | null => (typeof source === "string" ? source : ((source as HTMLImageElement).src ?? null));

function readStrokes(object: PageObject, { on, color, width }: StrokeSummary): StrokeLayer[] {
  const { zunStyles: styles = {} } = object;
  const first = { color, width, opacity: numberOf(styles.strokeOpacity) ?? 1, enabled: on };
  const further = layers(styles.strokeLayers).map((layer) => ({
    color: colourOr("#000000", layer.color),
    width: onPage(numberOf(layer.width) ?? 0, outlineScale(object)),
    opacity: numberOf(layer.opacity) ?? 1,
    enabled: layer.enabled !== false,
  }));
  return styles.strokeColor || on || further.length > 0 ? [first, ...further] : [];
}

function readShadow({ zunStyles: styles = {} }: PageObject): ShadowSummary {
  return {
    on: styles.shadowChecked === true,
    color: colourOr("#000000", styles.shadowColor),
    angle: numberOf(styles.shadowAngle) ?? 0,
    distance: numberOf(styles.shadowDistance) ?? 10,
    blur: numberOf(styles.shadowBlur) ?? 0,
  };
}

function readShadows(object: PageObject): ShadowLayer[] {
  const { zunStyles: styles = {} } = object;
  const { on, color, angle, distance, blur } = readShadow(object);
  const first = { color, ...shadowOffset({ angle, distance }), blur, opacity: numberOf(styles.shadowOpacity) ?? 1, enabled: on };
  const further = layers(styles.shadowLayers).map((layer) => ({
    color: colourOr("#000000", layer.color),
    ...shadowOffset(layer),
    blur: numberOf(layer.blur) ?? 0,
    opacity: numberOf(layer.opacity) ?? 1,
    enabled: layer.enabled !== false,
  }));
  return styles.shadowColor || on || further.length > 0 ? [first, ...further] : [];
}

function readGradient(object: PageObject): GradientSummary {
  const { zunStyles: styles = {} } = object;
  // Some designs hold a list of colours in their place.
  const stops = layers(styles.gradientStops).map(({ color }) => color);
  return {
    on: styles.gradientChecked === true,
    style: styles.gradientStyle || "linear",
    start: colourOr("#000000", stops[0], styles.gradientStartColor),
    middle: colourOr("#ff0000", styles.gradientMiddleColor),
    end: colourOr("#ffffff", stops.at(-1), styles.gradientEndColor),
    angle: numberOf(styles.gradientAngle) ?? 0,
    opacity: isPicture(object) ? (numberOf(styles.gradientOpacity) ?? 1) : null,
  };
}

const layers = <T extends object>(stored: T[] | undefined): T[] => (Array.isArray(stored) ? stored.filter((layer) => typeof layer === "object" && layer !== null) : []);
