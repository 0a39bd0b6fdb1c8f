import { model } from "@wenucraft/canvas-engine";
import { boxOf, elementsFillingPage, hidesPage, holdsPage } from "./fills-page";
import { override, overrideSvg, type Undo, undoAll } from "./overrides";
import { castsShadow } from "./pictures";

/** What fills the page mostly ends at its cut. In the bleed the same goes on, a little larger; inside the cut nothing changes. */
export const writeInBleed = (canvas: model.Canvas, bleed: number): Undo =>
  undoAll(endingInBleed(canvas, bleed).map(({ element, toPage, larger, under, over }, index) => {
    const piece = (name: string, around: string, markup: string) =>
      around && `<g transform="matrix(${toPage.join(" ")})"><clipPath id="bleed-${name}-${index}"><path d="${around}"></path></clipPath>
<g clip-path="url(#bleed-${name}-${index})"><g transform="matrix(${larger.join(" ")})">${markup}</g></g></g>
`;
    return overrideSvg(element, (own) => {
      const markup = own();
      return piece("under", under, markup) + markup + piece("over", over, markup);
    });
  }));

/** The same on a drawing surface. */
export const drawInBleed = (canvas: model.Canvas, bleed: number): Undo =>
  undoAll(endingInBleed(canvas, bleed).map(({ element, toPage, larger, under, over }) => {
    const { render } = element;
    return override(element, "render", (ctx) => {
      const drawPiece = (around: string) => {
        if (!around) return;
        ctx.save();
        ctx.transform(...toPage);
        ctx.clip(new Path2D(around));
        ctx.transform(...larger);
        render.call(element, ctx);
        ctx.restore();
      };
      drawPiece(under);
      render.call(element, ctx);
      drawPiece(over);
    });
  }));

interface Ending {
  element: model.FabricObject;
  /** From the group in which the element stands to the page, and back again to where all is larger. */
  toPage: model.TMat2D;
  larger: model.TMat2D;
  /** Where the larger one shows beneath the element, and where it hides the element's shadow. */
  under: string;
  over: string;
}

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
      toPage: model.util.invertTransform(group),
      larger: model.util.multiplyTransformMatrices(grown, group),
      under: bleedAround(element, canvas, bleed, hides ? SEAM : GAP),
      over: hides && castsShadow(element) ? bleedAround(element, canvas, bleed, GAP) : "",
    };
  });
}

/** The bleed without the element, but for a seam. Where the element misses the cut, the page shows through as before. */
function bleedAround(element: model.FabricObject, { zun_canvas_width: w, zun_canvas_height: h }: model.Canvas, bleed: number, seam: number): string {
  const { left, top, width, height } = boxOf(element);
  const edge = (beyond: number) => (beyond < -0.001 ? GAP : seam - beyond);
  const [x, y, right, bottom] = [edge(-left), edge(-top), w - edge(left + width - w), h - edge(top + height - h)];
  return `M${-bleed} ${-bleed}H${w + bleed}V${h + bleed}H${-bleed}ZM${x} ${y}V${bottom}H${right}V${y}Z`;
}
