import { expect, it } from "vitest";
import { difference } from "../lib/testing";
import type { ElementRecord } from "../model";
import * as bare from "../model/bare-library";
import { Canvas } from "./canvas";

const svg = (body: string) => `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="120" height="80">${body}</svg>`)}`;
const photo = svg('<path d="M0 0h120v80h-120z" fill="#9bd"/><circle cx="60" cy="50" r="30" fill="#e84"/>');

const at = (type: string, left: number, top: number, more: object): ElementRecord => ({
  ...{ type, originX: "left", originY: "top", left, top, width: 120, height: 80, fill: "#357", strokeWidth: 0, strokeUniform: false },
  ...more,
});

const text = (left: number, top: number, more: object) =>
  at("textbox", left, top, { text: "Dear friends,\nyou are invited", fontSize: 22, fontFamily: "serif", width: 220, ...more });

const shadow = { color: "rgba(0,0,0,0.6)", blur: 6, offsetX: 5, offsetY: 5 };
const stops = (...colours: string[]) => colours.map((color, index) => ({ offset: index / (colours.length - 1), color }));

const pages: Record<string, ElementRecord[]> = {
  texts: [
    text(20.3, 20.6, { angle: 10, textAlign: "center", styles: { 0: { 0: { fill: "#c00", fontSize: 40 }, 1: { fontWeight: "bold" } } } }),
    text(20.4, 160.7, { textAlign: "justify", charSpacing: 80, underline: true, scaleX: 1.4, scaleY: 1.2 }),
    text(280, 60, { stroke: "#fff", strokeWidth: 2, paintFirst: "stroke", shadow, backgroundColor: "#fe9" }),
  ],
  shapes: [
    at("rect", 20.3, 20.6, { rx: 12, ry: 12, stroke: "#c00", strokeWidth: 8, scaleX: 2 }),
    at("ellipse", 300, 30, { rx: 60, ry: 40, shadow, angle: 30, fill: { type: "linear", coords: { x1: 0, y1: 0, x2: 120, y2: 80 }, colorStops: stops("#fd0", "#d0f") } }),
    at("path", 40, 200, { path: [["M", 0, 0], ["Q", 60, 100, 120, 0], ["Z"]], width: 120, height: 50, opacity: 0.6 }),
    at("line", 240, 180, { x1: -60, y1: -40, x2: 60, y2: 40, stroke: "#000", strokeWidth: 5, strokeDashArray: [12, 4] }),
  ],
  pictures: [
    at("image", 20, 20, { src: photo, cropX: 20, cropY: 10, width: 90, height: 60, flipX: true, scaleX: 2, scaleY: 2, filters: [{ type: "Grayscale", mode: "average" }] }),
    at("image", 260, 40, { src: photo, scaleX: 1.8, scaleY: 1.8, filters: [], clipPath: at("ellipse", 300, 60, { rx: 60, ry: 40, absolutePositioned: true }) }),
    at("group", 60, 200, { angle: -15, globalCompositeOperation: "multiply", objects: [at("rect", -60, -40, { width: 60 }), at("image", 0, -40, { src: photo, width: 60, filters: [], opacity: 0.5 })] }),
  ],
};

const WIDTH = 520;
const HEIGHT = 320;

it.each(Object.entries(pages).flatMap(([name, objects]) => [1, 1.6].map((zoom) => ({ name, objects, zoom }))))(
  "a page of $name at zoom $zoom has the pixels that the object model alone gives it",
  async ({ objects, zoom }) => {
    document.body.innerHTML = '<canvas id="board"></canvas>';
    const drawn = await new Canvas().draw("board", { width: WIDTH, height: HEIGHT, zoom, objects, background: "#f7f4ee" });

    const reference = new bare.StaticCanvas(undefined, { width: WIDTH * zoom, height: HEIGHT * zoom });
    await reference.loadFromJSON(structuredClone({ objects, background: "#f7f4ee" }));
    // Their bitmaps would blur them between two pixels.
    for (const object of reference.getObjects("textbox", "rect")) object.objectCaching = false;
    reference.setZoom(zoom);
    reference.renderAll();

    expect(difference(drawn.getElement(), reference.getElement())).toBeLessThan(0.0005);
  },
);
