import { beforeAll, expect, it } from "vitest";
import { FabricImage, filters, getFilterBackend, reviveObject, WebGLFilterBackend } from "../../model";
import { registerHooks } from "../../page/install";
import { colorAt, surfaceWith } from "../testing";

beforeAll(registerHooks);

it.each([4096, 5096])("filters a picture %i pixels wide to its right edge", (width) => {
  const source = surfaceWith(width, 600, "#ff0000", width - 40, 0, 40, 600);
  const picture = new FabricImage(source, { filters: [new filters.Invert()] });
  expect(picture._element.width).toBe(width);
  expect(colorAt(picture._element, width - 5, 300)).toEqual([0, 255, 255, 255]);
  expect(getFilterBackend()).toBeInstanceOf(WebGLFilterBackend);
});

it("shows the new source when a filtered picture takes another one", () => {
  const picture = new FabricImage(surfaceWith(20, 20, "#ff0000"), { filters: [new filters.Invert()] });
  picture.setElement(surfaceWith(20, 20, "#0000ff"));
  expect(colorAt(picture._element, 10, 10)).toEqual([255, 255, 0, 255]);
});

it("draws a stored picture with the engine's own outline filter", async () => {
  const src = surfaceWith(20, 20, "#00ff00").toDataURL();
  const picture = (await reviveObject({ type: "image", src, filters: [{ type: "ImageStroke", stroke: "#ff0000", strokeWidth: 5 }] })) as FabricImage;
  expect(colorAt(picture._element, 1, 10)).toEqual([255, 0, 0, 255]);
});
