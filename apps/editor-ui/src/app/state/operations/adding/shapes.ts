import { model, mongoObjectId } from "@wenucraft/canvas-engine";
import type { Editing, PageCanvas, PageObject } from "../../editing/editing";
import { finishTyping } from "../../editing/texts";
import { maskAnew } from "../pictures/masks";
import { svgElement } from "./svg-element";

export interface BuiltInShape {
  id: string;
  name: string;
  /** The outline's path data in a box of 100 × 100. */
  d: string;
  /** For rings and holes. */
  evenOdd?: boolean;
  /** Further path data, drawn over the outline in a darker shade. */
  faces?: string[];
}

const SHAPE_FILL = "#3b6cf0";
const SHAPE_SHADE = "#2b50b4";

/** Drawings whose colours can be changed: primitives, SVG files and the shape library. */
export const shapes = (editing: Editing) => {
  /** Answers a sentence for the person if not all of the drawing can be shown. */
  async function addSvgShape(url: string, name: string, page = editing.store.pageKey()): Promise<string | null> {
    if (page === null) return null;
    const { element: shape, note } = await svgElement(url, name);
    const canvas = await editing.ready(page);
    if (!canvas) return null;
    const side = Math.min(canvas.zun_canvas_width, canvas.zun_canvas_height) / 3;
    const scale = side / Math.max(shape.width || 1, shape.height || 1);
    shape.set(shapeFields(url, name, scale));
    addInMiddle(canvas, shape);
    return note;
  }

  function addInMiddle(canvas: PageCanvas, object: PageObject): void {
    finishTyping(editing);
    canvas.add(object);
    placeAt(object, new model.Point(canvas.zun_canvas_width / 2, canvas.zun_canvas_height / 2));
    editing.select([object]);
    editing.changed();
  }

  return {
    addSvgShape,

    addBuiltInShape: async (shape: BuiltInShape): Promise<void> => void (await addSvgShape(shapeUrl(shape), shape.name)),

    async addShape(kind: "rect" | "ellipse" | "line"): Promise<void> {
      const canvas = editing.canvas() ?? (await editing.ready());
      if (canvas) addInMiddle(canvas, primitive(kind, Math.min(canvas.zun_canvas_width, canvas.zun_canvas_height)));
    },

    /** Draws another shape in the selected one's box and place; false when no shape is selected. */
    async replaceShape(shape: BuiltInShape): Promise<boolean> {
      const old = editing.active();
      if (old?.zunElementType !== "shape") return false;
      editing.finishStep();
      const page = editing.store.pageKey();
      const url = shapeUrl(shape);
      const { element: drawing } = await svgElement(url, shape.name);
      const canvas = await editing.ready(page);
      const place = canvas?.getObjects().indexOf(old) ?? -1;
      if (!canvas || place < 0) return false;
      const scale = Math.min(old.getScaledWidth() / (drawing.width || 1), old.getScaledHeight() / (drawing.height || 1));
      const { id, angle, opacity, zunStyles: { clipToInverted } = {} } = old;
      drawing.set({ ...shapeFields(url, shape.name, scale), id, angle, opacity, zunStyles: clipToInverted ? { clipToInverted } : {} });
      const centre = old.getCenterPoint();
      canvas.remove(old);
      canvas.insertAt(place, drawing);
      placeAt(drawing, centre);
      await editing.landing(maskAnew(canvas, drawing));
      editing.select([drawing]);
      editing.changed();
      return true;
    },
  };
};

function primitive(kind: "rect" | "ellipse" | "line", shorterSide: number): PageObject {
  const side = Math.max(40, Math.round(shorterSide / 5));
  const fields = { id: mongoObjectId(), zunElementType: "shape", zunName: kind, zunStyles: {}, left: 0, top: 0 };
  const painted = { ...fields, fill: SHAPE_FILL, strokeWidth: 0 };
  if (kind === "rect") return new model.Rect({ ...painted, width: side, height: side });
  if (kind === "ellipse") return new model.Ellipse({ ...painted, rx: side / 2, ry: side / 2 });
  return new model.Line([0, 0, side, 0], { ...fields, fill: null, stroke: SHAPE_FILL, strokeWidth: 4 });
}

function placeAt(object: PageObject, centre: model.Point): void {
  object.setPositionByOrigin(centre, "center", "center");
  object.setCoords();
}

const shapeFields = (url: string, name: string, scale: number) => ({
  id: mongoObjectId(),
  zunElementType: "shape",
  zunName: name.replace(/\.svg$/i, ""),
  zunStyles: {},
  zunColors: [],
  zunShapeSrc: url,
  zunMineType: "image/svg+xml",
  // A click on an empty part reaches what lies behind.
  perPixelTargetFind: true,
  scaleX: scale,
  scaleY: scale,
});

const shapeUrl = (shape: BuiltInShape) => `data:image/svg+xml;charset=utf-8,${encodeURIComponent(shapeSvg(shape))}`;

function shapeSvg({ d, evenOdd, faces = [] }: BuiltInShape): string {
  const outline = `<path d="${d}" fill="${SHAPE_FILL}"${evenOdd ? ' fill-rule="evenodd"' : ""}/>`;
  const shaded = faces.map((face) => `<path d="${face}" fill="${SHAPE_SHADE}"/>`);
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="100" height="100">${outline}${shaded.join("")}</svg>`;
}
