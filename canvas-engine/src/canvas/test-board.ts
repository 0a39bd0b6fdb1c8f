/// <reference types="vite/client" />
import josefin from "@fontsource/josefin-sans/files/josefin-sans-latin-400-normal.woff2?url";
import { userEvent } from "vitest/browser";
import { Textbox, type Canvas, type ElementRecord, type FabricObject, type XY } from "../model";
import { Canvas as Engine } from "../page/canvas";

interface Board {
  width?: number;
  height?: number;
  zoom?: number;
  objects?: ElementRecord[];
}

/** Comes with the tests: how a text wraps hangs on the width of its letters. */
export const FONT = "Test Sans";
document.fonts.add(await new FontFace(FONT, `url(${josefin})`).load());

/** Draws a page as a host does, at the top-left corner of the window. */
export async function openBoard({ width = 600, height = 400, zoom = 1, objects = [] }: Board = {}): Promise<Canvas> {
  document.body.innerHTML = '<canvas id="board"></canvas>';
  document.body.style.margin = "0";
  const engine = new Engine();
  engine.setConfig({ enableContextMenu: false });
  return engine.draw("board", { width, height, zoom, objects });
}

export function addText(canvas: Canvas, text: string, settings: object = {}): Textbox {
  const object = new Textbox(text, { fontFamily: FONT, fontSize: 40, width: 300, strokeWidth: 0 });
  object.set({ zunElementType: "text", ...settings });
  canvas.add(object);
  canvas.renderAll();
  return object;
}

export const press = (canvas: Canvas, position: XY) => userEvent.click(canvas.upperCanvasEl, { position: insidePixel(position) } as object);

/** Drags with the mouse from one point of the canvas element to another. */
export const drag = (canvas: Canvas, sourcePosition: XY, targetPosition: XY) =>
  userEvent.dragAndDrop(canvas.upperCanvasEl, canvas.upperCanvasEl, {
    sourcePosition: insidePixel(sourcePosition),
    targetPosition: insidePixel(targetPosition),
    steps: 6,
  } as object);

/** The test runner scales the place that it is given, in place: on a pixel's edge that ends in the pixel before. */
const insidePixel = ({ x, y }: XY): XY => ({ x: Math.floor(x) + 0.5, y: Math.floor(y) + 0.5 });

export const handle = (object: FabricObject, name: string): XY => object.oCoords[name]!;
