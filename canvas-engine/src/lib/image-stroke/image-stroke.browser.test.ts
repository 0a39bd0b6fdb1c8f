import { expect, it } from "vitest";
import { Canvas2dFilterBackend, FabricImage, getFilterBackend, initFilterBackend, setFilterBackend, WebGLFilterBackend, reviveObject, filters } from "../../model";
import { colorAt, surfaceWith } from "../testing";
import { ImageStroke } from "./image-stroke";

const backends = { "graphics unit": initFilterBackend, "2-D": () => new Canvas2dFilterBackend() };

function outlined(source: HTMLCanvasElement, backend: ReturnType<typeof initFilterBackend>, ...chain: filters.BaseFilter<string>[]) {
  const usual = getFilterBackend(false);
  setFilterBackend(backend);
  try {
    const picture = new FabricImage(source, { filters: chain });
    picture.applyFilters();
    return picture._element;
  } finally {
    setFilterBackend(usual);
  }
}

it("runs on the graphics unit where there is one", () => {
  expect(initFilterBackend()).toBeInstanceOf(WebGLFilterBackend);
});

it.each(Object.entries(backends))("outlines a picture inside its old size (%s)", (_name, make) => {
  const source = surfaceWith(100, 50, "#00ff00");
  const result = outlined(source, make(), new ImageStroke({ stroke: "#ff0000", strokeWidth: 10 }));
  expect([result.width, result.height]).toEqual([100, 50]);
  // 100 x 50 with a border of 10 is 120 x 70, drawn 100/120 as wide and 50/70 as high.
  expect(colorAt(result, 4, 25)).toEqual([255, 0, 0, 255]);
  expect(colorAt(result, 50, 3)).toEqual([255, 0, 0, 255]);
  expect(colorAt(result, 12, 25)).toEqual([0, 255, 0, 255]);
  expect(colorAt(result, 0, 0)[3]).toBe(0);
});

it.each(Object.entries(backends))("leaves gaps around small parts, unless it is to be filled (%s)", (_name, make) => {
  const outline = () => new ImageStroke({ stroke: "#ff0000", strokeWidth: 25 });
  const [usual, filled] = [outline(), Object.assign(outline(), { isFilled: true })].map((filter) => outlined(surfaceWith(100, 100, "#00ff00", 47, 47, 6, 6), make(), filter));
  const besidePart = (result = usual) => [38, 41, 44].map((x) => colorAt(result, x, 50)[3]);
  expect([besidePart(usual), besidePart(filled)]).toEqual([[0, 0, 0], [255, 255, 255]]);
});

it("looks the same on both ways of filtering, soft edges and a further filter included", () => {
  const source = surfaceWith(60, 60, "rgba(0, 0, 255, 0.4)", 20, 20, 20, 20);
  const chain = () => [new ImageStroke({ stroke: "rgba(255, 128, 0, 0.5)", strokeWidth: 6 }), new filters.Invert()];
  const [one, other] = Object.values(backends).map((make) => outlined(source, make(), ...chain()));
  for (const [x, y] of [[30, 30], [18, 30], [30, 42], [5, 5], [22, 22]]) {
    colorAt(one, x, y).forEach((value, channel) => expect(Math.abs(value - colorAt(other, x, y)[channel])).toBeLessThan(12));
  }
  expect(colorAt(one, 18, 30)[3]).toBeGreaterThan(100);
});

it("comes back from a record that only names it, and writes its settings", async () => {
  const picture = (await reviveObject({ type: "image", src: surfaceWith(4, 4, "red").toDataURL(), filters: [{ type: "ImageStroke" }] })) as FabricImage;
  expect(picture.toObject().filters).toEqual([{ type: "ImageStroke", stroke: "rgb(0, 0, 0)", strokeWidth: 1 }]);
});
