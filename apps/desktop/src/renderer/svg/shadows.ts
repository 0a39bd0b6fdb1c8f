import { canvasOf, isText, model, reachOf, withProps } from "@wenucraft/canvas-engine";
import { blended, blends, CSS_BLEND } from "./blend-modes";
import { visibleObjects } from "./members";
import { override, overrideSvg, type Undo, undoAll } from "./overrides";
import { isSolidColour } from "./paint";

type FabricObject = model.FabricObject;

/**
 * Shadows fall as on the page: the same way however an element or its groups are turned and mirrored.
 * In SVG they move with all of that, so each element gets a shadow of its own, counted back.
 */
export function placeShadows(): Undo {
  // An element may cast several, one after the other.
  const ids = new Map<FabricObject, Map<model.Shadow, string>>();
  let count = 0;
  const idOf = (object: FabricObject, shadow: model.Shadow) => {
    const own = ids.get(object) ?? new Map<model.Shadow, string>();
    ids.set(object, own);
    if (!own.has(shadow)) own.set(shadow, `shadow-${count++}`);
    return own.get(shadow)!;
  };
  const { FabricObject: base, Shadow } = model;
  return undoAll([
    override(base.prototype, "getSvgFilter", function (this: FabricObject) {
      return this.shadow ? `filter: url(#${idOf(this, this.shadow)});` : "";
    }),
    override(Shadow.prototype, "toSVG", function (this: model.Shadow, object: FabricObject) {
      return filterOf(this, object, idOf(object, this));
    }),
  ]);
}

/** The page draws none that lies just behind its element: in a file it would darken what is half transparent, and show along edges. */
export const isHidden = ({ blur, offsetX, offsetY }: model.Shadow): boolean => !blur && !offsetX && !offsetY;

export const leaveOutHiddenShadows = (objects: FabricObject[]): Undo =>
  undoAll(visibleObjects(objects).filter(({ shadow }) => shadow && isHidden(shadow)).map((object) => override(object, "shadow", null)));

/**
 * Print makes a picture of all that a filter draws: letters would be blurred there, and nobody could search for them.
 * So the filter draws the shadow alone, and the element lies on top of it. In other files, what blends is written so, or it could drown in its shadow;
 * a text, which hardly lies on its own, stays one for whoever changes it.
 */
export const writeShadowsApart = (objects: FabricObject[], isPrint: boolean): Undo =>
  undoAll(visibleObjects(objects).filter((object) => isPrint || (blends(object) && !isText(object))).map(writeShadowApart));

function writeShadowApart(object: FabricObject): Undo {
  const { shadow: last } = object;
  return overrideSvg(object, "shadow", (own) => {
    if (!object.shadow) return own();
    const shadow = own().replace(/<.* in2="shadow".*\n/, "");
    // A text that several shadows lie behind is there once, for whoever copies it.
    if (object.shadow !== last && hidesWhatIsBehind(object)) return shadow;
    return blended(object, shadow) + blended(object, withProps(object, { shadow: null }, own));
  });
}

function hidesWhatIsBehind(object: FabricObject): boolean {
  if (!(object instanceof model.FabricText) || object.opacity < 1 || object.globalCompositeOperation !== "source-over") return false;
  const looks = [object, ...Object.values(object.styles).flatMap((line) => Object.values(line))];
  return looks.flatMap(({ fill, stroke, textBackgroundColor }) => [fill, stroke, textBackgroundColor]).every((paint) => !paint || isSolidColour(paint));
}

const FILTERS = /<filter [^]*?<\/filter>\n/g;

/** Each filter once, in front of the page: where a text holds its own and anything is masked, Inkscape 1.2 hangs at its first export. */
export function filtersFirst(svg: string): string {
  const filters = [...new Set(svg.match(FILTERS))].join("");
  return svg.replace(FILTERS, "").replace("</defs>\n", (defs) => filters + defs);
}

/** A filter has no such blend mode. */
const ADDING_LIGHT = '<feComposite in="SourceGraphic" in2="shadow" operator="arithmetic" k2="1" k3="1"></feComposite>';

function filterOf(shadow: model.Shadow, object: FabricObject, id: string): string {
  const { util } = model;
  const scale = object.getObjectScaling();
  const { offsetX, offsetY, blur } = inPageUnits(shadow, object);
  const [a, b, c, d] = object.calcTransformMatrix();
  const way = new model.Point(offsetX, offsetY).transform(util.invertTransform([a, b, c, d, 0, 0]));
  const colour = colourOf(shadow);
  // An element that blends does so with its own shadow, too.
  const mode = CSS_BLEND.get(object.globalCompositeOperation) ?? "normal";
  const onShadow = mode === "plus-lighter" ? ADDING_LIGHT : `<feBlend in="SourceGraphic" in2="shadow" mode="${mode}"></feBlend>`;
  return `<filter id="${id}" filterUnits="userSpaceOnUse" ${regionOf(object)} color-interpolation-filters="sRGB">
<feGaussianBlur in="SourceAlpha" stdDeviation="${blur / 2 / scale.x} ${blur / 2 / scale.y}"></feGaussianBlur>
<feOffset dx="${way.x}" dy="${way.y}" result="blurred"></feOffset>
<feFlood flood-color="${colour.toRgb()}" flood-opacity="${colour.getAlpha()}"></feFlood>
<feComposite in2="blurred" operator="in" result="shadow"></feComposite>
${onShadow}
</filter>
`;
}

/** The shadow as it falls on the page, whoever casts it. */
export function inPageUnits(shadow: model.Shadow, object: FabricObject): model.Shadow {
  const { x, y } = shadow.nonScaling ? { x: 1, y: 1 } : object.getObjectScaling();
  // It is blurred alike in all directions.
  return new model.Shadow({ ...shadow, offsetX: shadow.offsetX * x, offsetY: shadow.offsetY * y, blur: (shadow.blur * (x + y)) / 2, nonScaling: true });
}

/** As a canvas reads it: what is no colour casts no shadow. */
function colourOf({ color }: model.Shadow): model.Color {
  const [, ctx] = canvasOf(1, 1);
  ctx.shadowColor = color;
  return new model.Color(ctx.shadowColor);
}

/** What the element and its shadow cover, in the element's own units: a share of its box would be nothing for a line. */
function regionOf(object: FabricObject): string {
  const scale = object.getObjectScaling();
  const reach = reachOf(object) + 1;
  const { x, y } = object instanceof model.Path ? object.pathOffset : { x: 0, y: 0 };
  const [across, down] = [object.width / 2 + reach / scale.x, object.height / 2 + reach / scale.y];
  return `x="${x - across}" y="${y - down}" width="${2 * across}" height="${2 * down}"`;
}
