import type { Canvas, FabricObject } from "../model";
import { placeLike } from "../objects/place-like";
import { withMembers } from "../objects/with-members";
import { writeText } from "../objects/write-text";
import { isText } from "../util/kinds";

type Setting = keyof FabricObject | (string & {});

const CURVE = ["spacing", "radius", "reverse", "effect", "smallFont", "largeFont", "distortLean", "distortSlant"];
const LINE = ["path", "pathAlign", "pathStartOffset", "pathSide"];

/** What a mask hands on to its copy, by the kind of change. */
const handedOn = {
  text_changed: { settings: ["styles", "width", "height", "textAlign"], place: true },
  scaling: { settings: ["width", "height", "textAlign"], place: true },
  moving: { settings: [], place: true },
  rotating: { settings: [], place: true },
  stroke: { settings: ["stroke", "strokeWidth", "strokeUniform", "paintFirst"], place: false },
  fontSize: { settings: ["fontSize", "styles"], place: true },
  fontFamily: { settings: ["fontFamily", "styles"], place: false },
  charSpacing: { settings: ["charSpacing", "styles"], place: false },
  lineHeight: { settings: ["lineHeight", "styles"], place: false },
  textAlign: { settings: ["textAlign", "styles"], place: false },
  curved_text_style: { settings: [...CURVE], place: true },
  /** A host changed it by code, in whatever way. */
  look: {
    settings: [
      "styles", "width", "height", "stroke", "strokeWidth", "strokeUniform", "paintFirst",
      "fontFamily", "fontSize", "fontWeight", "fontStyle", "underline", "charSpacing", "lineHeight", "textAlign",
      ...CURVE, ...LINE, "pathOffset", "rx", "ry",
    ],
    place: true,
  },
  text_path_style: { settings: ["styles", "zunStyles", "originX", "originY", ...LINE], place: true },
} satisfies Record<string, { settings: Setting[]; place: boolean }>;

export type MaskChange = keyof typeof handedOn;

/** The copies that follow their masks now, each under its mask's id: none while nothing is selected. */
let followers: FabricObject[] = [];

/** Finds the copy of every mask on the canvas, for the selection that begins. */
export function findMaskCopies(canvas: Canvas) {
  followers = withMembers(canvas.getObjects()).flatMap(({ clipPath }) => (clipPath?.id ? [clipPath as FabricObject] : []));
  globalThis.clipPaths = Object.fromEntries(followers.map((copy) => [copy.id, copy]));
}

export function forgetMaskCopies() {
  followers = [];
}

/** Brings the copies of the selected masks, or of the one that was changed, and of the masks that are their flow copies, in line. */
export function updateMaskCopies(canvas: Canvas, change: MaskChange, changed: FabricObject | undefined = canvas.getActiveObject()) {
  if (!changed || !(change in handedOn)) return;
  for (const object of new Set(withMembers([changed]).flatMap((object) => object.zunGetSameTexts()))) {
    if (!canMask(object)) continue;
    // A mask may hold several pictures: a duplicated one shares it.
    for (const copy of followers) if (copy.id === object.id) handOn(object, copy, change);
  }
}

const canMask = ({ zunElementType, zunCanClipPath }: FabricObject) =>
  zunElementType === "text" || zunElementType === "shape" || (zunElementType === "image" && !!zunCanClipPath);

function handOn(mask: FabricObject, copy: FabricObject, change: MaskChange) {
  const { settings, place } = handedOn[change];
  if ((change === "text_changed" || change === "look") && isText(mask)) writeText(copy, mask.get("text"));
  // The object model hides letters of a text for a moment, in place: the copy has looks of its own.
  const valueOf = (name: Setting) => (name === "styles" ? structuredClone(mask.get(name)) : mask.get(name));
  copy.set(Object.fromEntries(settings.filter((name) => name in mask).map((name) => [name, valueOf(name)])));
  if (place) placeLike(mask, copy);
  copy.setCoords();
}
