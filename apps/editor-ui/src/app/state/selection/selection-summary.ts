import { isMaskedBy, model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../editing/editing";
import { labelFor } from "../editing/label";
import { isText } from "../editing/texts";
import { type BlendSummary, readBlend } from "../operations/look/blending";
import { type CornerSummary, readCorners } from "../operations/look/corners";
import { type EffectsSummary, readEffects } from "../operations/look/effects/summary";
import { areSeveral, coloursOf, paintOf } from "../operations/look/fill";
import { type MotionSummary, readMotion } from "../operations/motion-timing";
import { type AdjustmentsSummary, readAdjustments } from "../operations/pictures/adjustments";
import { type MaskSummary, readMask } from "../operations/pictures/masks";
import { type PatternSummary, readPattern } from "../operations/pictures/patterns";
import { readSvgColors, type SvgColors } from "../operations/pictures/svg-colours";
import { type FollowSummary, readFollow } from "../operations/text/following";
import { type LetterColor, readLetters } from "../operations/text/letter-colours";
import { readTextStyle, type TextStyleSummary } from "../operations/text/typography";
import { severalSummary } from "./several";

export interface SelectionSummary {
  /** Empty for an element without an id. */
  id: string;
  type: string;
  zunType: string;
  text: string | null;
  fontSize: number | null;
  fontFamily: string | null;
  /** Only when `fillKind` is "color". */
  fill: string | null;
  fillKind: "none" | "color" | "pattern" | "gradient";
  opacity: number;
  angle: number;
  left: number;
  top: number;
  /** As drawn. */
  width: number;
  height: number;
  locked: boolean;
  /** Labels of the elements that this one masks. */
  masks: string[];
  textStyle: TextStyleSummary | null;
  motion: MotionSummary;
  flipX: boolean;
  flipY: boolean;
  follow: FollowSummary | null;
  blend: BlendSummary;
  effects: EffectsSummary;
  corners: CornerSummary | null;
  letters: LetterColor[] | null;
  svg: SvgColors | null;
  adjustments: AdjustmentsSummary | null;
  mask: MaskSummary | null;
  pattern: PatternSummary | null;
  /** The letters repeat a pattern of colours. */
  multipleColors: boolean;
  count: number;
  /** The properties on which several selected elements differ, or the parts of one. */
  mixed: string[];
  textCount: number;
}

/** What panels know of the selected object. An area that needs more adds its record to the fields above, and its reader below. */
export function readSelection(object: PageObject, page: PageObject[]): SelectionSummary {
  const masked = page.filter((other) => other !== object && isMaskedBy(other, object.id));
  const summary: SelectionSummary = {
    id: object.id ?? "",
    type: object.type,
    zunType: object.zunElementType ?? "",
    text: isText(object) ? object.text : null,
    fontSize: isText(object) && object.fontSize ? Math.round(object.fontSize) : null,
    fontFamily: (isText(object) && object.fontFamily) || null,
    ...readPaint(object),
    opacity: object.opacity ?? 1,
    angle: Math.round(object.angle ?? 0),
    left: Math.round(object.left ?? 0),
    top: Math.round(object.top ?? 0),
    width: Math.round((object.width ?? 0) * (object.scaleX ?? 1)),
    height: Math.round((object.height ?? 0) * (object.scaleY ?? 1)),
    locked: Boolean(object.locked),
    masks: masked.map(labelFor),
    textStyle: readTextStyle(object),
    motion: readMotion(object, page, masked.length > 0),
    flipX: Boolean(object.flipX),
    flipY: Boolean(object.flipY),
    follow: isText(object) ? readFollow(object, page) : null,
    blend: readBlend(object),
    effects: readEffects(object),
    corners: readCorners(object),
    letters: readLetters(object),
    svg: readSvgColors(object),
    adjustments: readAdjustments(object),
    mask: readMask(object, page),
    pattern: readPattern(object),
    multipleColors: !["", "{}", "[]"].includes(object.zunMultipleStyles ?? ""),
    count: 1,
    mixed: areSeveral(coloursOf(object)) ? ["fill"] : [],
    textCount: isText(object) ? 1 : 0,
  };
  return object instanceof model.ActiveSelection ? severalSummary(summary, object.getObjects()) : summary;
}

function readPaint(object: PageObject): Pick<SelectionSummary, "fill" | "fillKind"> {
  const paint = object instanceof model.Group ? paintOfGroup(object) : paintOf(object);
  if (!paint) return { fill: null, fillKind: "none" };
  if (typeof paint === "string") return { fill: paint, fillKind: "color" };
  return { fill: null, fillKind: "colorStops" in paint ? "gradient" : "pattern" };
}

/** The colour of its first painted part; photos take none. */
function paintOfGroup(group: model.Group): PageObject["fill"] {
  const colours = coloursOf(group);
  return colours.length > 0 ? (colours.find(Boolean) ?? group.fill) : null;
}
