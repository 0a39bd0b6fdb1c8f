import { beforeAll, expect, it } from "vitest";
import { FabricImage, reviveObject } from "../../model";
import { registerHooks } from "../../page/install";
import { colorAt, pageOf, surfaceWith } from "../testing";

beforeAll(registerHooks);

const half = () => surfaceWith(20, 20, "#ff0000", 0, 0, 10, 20);

it.each([
  ["larger than its picture shows all of it, stretched", { width: 80, height: 40 }, [30, 50]],
  ["smaller than its picture cuts it", { width: 15, height: 20 }, [8, 12]],
])("a box %s", (_, size, [red, clear]) => {
  const page = pageOf(100, 60, new FabricImage(half(), { left: 0, top: 0, strokeWidth: 0, ...size }));
  expect([colorAt(page, red!, 10)[3], colorAt(page, clear!, 10)[3]]).toEqual([255, 0]);
});

it("a colour overlay called “diff” is drawn, and keeps its name", async () => {
  const src = surfaceWith(10, 10, "#ffffff").toDataURL();
  const filter = { type: "BlendColor", color: "#ff0000", mode: "diff", alpha: 1 };
  const picture = (await reviveObject({ type: "image", src, left: 0, top: 0, strokeWidth: 0, filters: [filter] })) as FabricImage;
  expect(colorAt(pageOf(10, 10, picture), 5, 5)).toEqual([0, 255, 255, 255]);
  expect(picture.toObject().filters).toMatchObject([filter]);

  const unknown = (await reviveObject({ type: "image", src, left: 0, top: 0, strokeWidth: 0, filters: [{ ...filter, mode: "glow" }] })) as FabricImage;
  expect(colorAt(pageOf(10, 10, unknown), 5, 5)).toEqual([255, 255, 255, 255]);
  expect(unknown.toObject().filters).toMatchObject([{ mode: "glow" }]);
});
