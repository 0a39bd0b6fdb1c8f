import { model } from "@wenucraft/canvas-engine";
import { boxOf, elementsFillingPage, hidesPage, holdsPage } from "./fills-page";
import { override, overrideSvg, type Undo, undoAll } from "./overrides";
import { castsShadow } from "./pictures";

/** What fills the page mostly ends at its cut. In the bleed the same goes on, a little larger; inside the cut nothing changes. */
export const writeInBleed = (canvas: model.Canvas, bleed: number): Undo =>
  undoAll(endingInBleed(canvas, bleed).map(({ element, toPage, around, larger }, index) =>
    overrideSvg(element, (own) => {
      const markup = own();
      return `<g transform="matrix(${toPage.join(" ")})"><clipPath id="bleed-${index}"><path d="${around}"></path></clipPath>
<g clip-path="url(#bleed-${index})"><g transform="matrix(${larger.join(" ")})">${markup}</g></g></g>
${markup}`;
    }),
  ));

/** The same on a drawing surface. */
export const drawInBleed = (canvas: model.Canvas, bleed: number): Undo =>
  undoAll(endingInBleed(canvas, bleed).map(({ element, toPage, around, larger }) => {
    const { render } = element;
    return override(element, "render", (ctx) => {
      ctx.save();
      ctx.transform(...toPage);
      ctx.clip(new Path2D(around));
      ctx.transform(...larger);
      render.call(element, ctx);
      ctx.restore();
      render.call(element, ctx);
    });
  }));

/** A shadow of what hides the page shows in the bleed only, and would fall onto what goes on there. */
export const leaveOutShadows = (canvas: model.Canvas, bleed: number): Undo =>
  undoAll(endingInBleed(canvas, bleed).filter(({ element, hides }) => hides && castsShadow(element) && holdsPage(element, canvas, -EXACT)).map(({ element }) => {
    const { shadow, zunStyles } = element;
    element.set({ shadow: null, zunStyles: { ...zunStyles, shadowLayers: [] }, dirty: true });
    return () => element.set({ shadow, zunStyles, dirty: true });
  }));

interface Ending {
  element: model.FabricObject;
  /** Whether nothing beneath it is to be seen. */
  hides: boolean;
  /** From the group in which it stands to the page, and back again to where all is larger. */
  toPage: model.TMat2D;
  larger: model.TMat2D;
  /** Where the larger one shows. */
  around: string;
}

/** What may come of calculating, in page units. */
const EXACT = 0.001;

/** How far an element lies over the larger one, in page units: no light falls between them. */
const SEAM = 1;
/** What is see-through lies beside it. Some programs colour each pixel that a clip touches: none may be inside the cut. */
const GAP = -0.02;

function endingInBleed(canvas: model.Canvas, bleed: number): Ending[] {
  if (bleed <= 0) return [];
  const { backgroundImage, zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const background = backgroundImage && holdsPage(backgroundImage, canvas) ? [backgroundImage] : [];
  const scale = Math.max((w + 2 * bleed) / w, (h + 2 * bleed) / h);
  const grown: model.TMat2D = [scale, 0, 0, scale, (w / 2) * (1 - scale), (h / 2) * (1 - scale)];
  return [...background, ...elementsFillingPage(canvas)].filter((element) => !holdsPage(element, canvas, bleed)).map((element) => {
    const group = element.group?.calcTransformMatrix() ?? model.iMatrix;
    const hides = element !== backgroundImage && hidesPage(element);
    return {
      element,
      hides,
      toPage: model.util.invertTransform(group),
      larger: model.util.multiplyTransformMatrices(grown, group),
      around: bleedAround(element, canvas, bleed, hides ? SEAM : GAP),
    };
  });
}

/** The bleed without the element, but for a seam. Where the element misses the cut, the page shows through as before. */
function bleedAround(element: model.FabricObject, { zun_canvas_width: w, zun_canvas_height: h }: model.Canvas, bleed: number, seam: number): string {
  const { left, top, width, height } = boxOf(element);
  const edge = (beyond: number) => (beyond < -EXACT ? GAP : seam - beyond);
  const [x, y, right, bottom] = [edge(-left), edge(-top), w - edge(left + width - w), h - edge(top + height - h)];
  return `M${-bleed} ${-bleed}H${w + bleed}V${h + bleed}H${-bleed}ZM${x} ${y}V${bottom}H${right}V${y}Z`;
}
