import { userEvent } from "vitest/browser";
import { Canvas, Textbox, type FabricObject, type XY } from "../model";
import { registerHooks } from "../page/install";

registerHooks();

/** A canvas on the page, set up as the engine sets up its own. */
export function openBoard({ width = 600, height = 400, zoom = 1 } = {}): Canvas {
  const element = document.createElement("canvas");
  document.body.replaceChildren(element);
  document.body.style.margin = "0";
  const canvas = new Canvas(element, { preserveObjectStacking: true, targetFindTolerance: 10, enableRetinaScaling: false });
  Object.assign(canvas, { zun_canvas_width: width, zun_canvas_height: height });
  canvas.setDimensions({ width: width * zoom, height: height * zoom });
  canvas.setZoom(zoom);
  return canvas;
}

export function addText(canvas: Canvas, text: string, settings: Partial<Textbox> = {}): Textbox {
  const object = new Textbox(text, { fontFamily: "sans-serif", fontSize: 40, width: 300, strokeWidth: 0, ...settings } as object);
  object.set({ zunElementType: "text", ...settings });
  canvas.add(object);
  canvas.renderAll();
  return object;
}

export const press = (canvas: Canvas, position: XY) => userEvent.click(canvas.upperCanvasEl, { position } as object);

/** Drags with the mouse from one point of the canvas element to another. */
export const drag = (canvas: Canvas, sourcePosition: XY, targetPosition: XY) =>
  userEvent.dragAndDrop(canvas.upperCanvasEl, canvas.upperCanvasEl, { sourcePosition, targetPosition, steps: 6 } as object);

export const ids = (objects: FabricObject[]) => objects.map(({ id }) => id);
