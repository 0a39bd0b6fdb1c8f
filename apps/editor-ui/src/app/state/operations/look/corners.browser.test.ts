import { model } from "@wenucraft/canvas-engine";
import { afterEach, expect, test } from "vitest";
import { openDesign, shape } from "../../testing";
import { cornerBox } from "./corners";
import { outlineOf, outlinePath } from "./rect-outline";

type Open = Awaited<ReturnType<typeof openDesign>>;

let open: Open | undefined;
afterEach(async () => {
  await open?.close();
  open = undefined;
});

test.each([
  ["a rounded rectangle", "M 14 18 H 86 a 12 12 0 0 1 12 12 V 70 a 12 12 0 0 1 -12 12 H 14 a 12 12 0 0 1 -12 -12 V 30 a 12 12 0 0 1 12 -12 Z", { x: 2, y: 18, w: 96, h: 64, rx: 12, ry: 12 }],
  ["a square", "M 4 4 H 96 V 96 H 4 Z", { x: 4, y: 4, w: 92, h: 92, rx: 0, ry: 0 }],
  ["a square that closes itself", "M 4 4 L 4 96 L 96 96 L 96 4 L 4 4", { x: 4, y: 4, w: 92, h: 92, rx: 0, ry: 0 }],
  ["a rectangle as round as it can be", outlinePath({ x: 0, y: 0, w: 100, h: 40, rx: 20, ry: 20 }), { x: 0, y: 0, w: 100, h: 40, rx: 20, ry: 20 }],
  ["a triangle", "M 0 100 L 50 0 L 100 100 Z", null],
  ["half a square", "M 0 0 L 100 0 L 100 100 Z", null],
  ["a diamond", "M 50 0 L 100 50 L 50 100 L 0 50 Z", null],
  ["a capsule", "M 25 30 H 75 a 20 20 0 0 1 0 40 H 25 a 20 20 0 0 1 0 -40 Z", null],
  ["an ellipse", "M 0 50 a 50 30 0 1 0 100 0 a 50 30 0 1 0 -100 0 Z", null],
  ["a ticket, whose corners are cut in", "M 10 0 H 90 A 10 10 0 0 0 100 10 V 90 A 10 10 0 0 0 90 100 H 10 A 10 10 0 0 0 0 90 V 10 A 10 10 0 0 0 10 0 Z", null],
])("%s", (_name, d, outline) => {
  const known = outlineOf(new model.Path(d));
  expect(known && Object.fromEntries(Object.entries(known).map(([name, value]) => [name, Math.round(value * 100) / 100 + 0]))).toEqual(outline);
});

test.each([[96, 64, 1], [92, 92, 0.7], [92, 92, 7.3]])("a rectangle of %d by %d, scaled by %d, is known again at every radius", (w, h, scale) => {
  const radii = Array.from({ length: Math.floor((Math.min(w, h) * scale) / 2) }, (_radius, index) => (index + 1) / scale);
  const known = radii.map((radius) => outlineOf(new model.Path(outlinePath({ x: 2.5, y: 18.1, w, h, rx: radius, ry: radius }))));
  known.forEach((outline, index) => expect((outline?.rx ?? 0) - radii[index]!).toBeCloseTo(0, 2));
});

test.each([
  [12, "M 14 18 H 86 A 12 12 0 0 1 98 30 V 70 A 12 12 0 0 1 86 82 H 14 A 12 12 0 0 1 2 70 V 30 A 12 12 0 0 1 14 18 Z"],
  [0, "M 2 18 H 98 V 82 H 2 Z"],
])("an outline with corners of %i", (radius, data) => {
  expect(outlinePath({ x: 2, y: 18, w: 96, h: 64, rx: radius, ry: radius })).toBe(data);
});

test("corners are round on the page, drawn or not, up to half the shorter side; a masked picture follows", async () => {
  const wide = shape("a", { width: 100, height: 50, scaleX: 2 });
  const drawn = { ...shape("b"), type: "path", path: [["M", 4, 4], ["L", 96, 4], ["L", 96, 96], ["L", 4, 96], ["Z"]], width: 92, height: 92, left: 50 } as never;
  const photo = shape("photo", { width: 200, height: 200, clipPath: { ...(drawn as object), absolutePositioned: true } as never });
  open = await openDesign([{ elements: [wide, photo, drawn, shape("c", { locked: true }), { ...shape("d"), type: "ellipse", rx: 20, ry: 20 }] }]);
  const { bridge, object } = open;
  const corners = (id: string) => (bridge.selectLayer(id), bridge.selection()!.corners);
  expect(["c", "d"].map(corners)).toEqual([null, null]);
  expect(corners("a")).toEqual({ radius: 0, max: 25 });
  bridge.setCornerRadius(20);
  expect(object("a")).toMatchObject({ rx: 10, ry: 20 });
  expect(corners("b")).toEqual({ radius: 0, max: 46 });
  const middle = object("b").getCenterPoint();
  bridge.setCornerRadius(24, false);
  expect([bridge.selection()!.corners!.radius, object("b").width, object("b").getCenterPoint()]).toEqual([24, 92, middle]);
  expect((object("photo").clipPath as model.Path).path).toEqual((object("b") as model.Path).path);
  bridge.setCornerRadius(99_999);
  expect(bridge.selection()!.corners).toEqual({ radius: 46, max: 46 });
  bridge.setCornerRadius(0);
  expect((object("b") as model.Path).path.map(([letter]) => letter).join("")).toBe("MLLLZ");
});

test.each<[string, (open: Open, scales: { scaleX?: number; scaleY?: number }) => void]>([
  ["typed", ({ bridge }, { scaleX, scaleY }) => bridge.setSize(scaleX ? { width: 92 * scaleX } : { height: 92 * scaleY! }, false)],
  ["pulled", ({ object, canvas }, scales) => {
    const transform = { target: object("frame"), corner: scales.scaleX ? "mr" : "mb" };
    canvas.fire("before:transform", { transform } as never);
    object("frame").set(scales);
    canvas.fire("object:scaling", { target: object("frame"), transform } as never);
    canvas.fire("object:modified", { target: object("frame") });
  }],
])("corners stay as they are when another size is %s, also those of a masked picture, and come back from one too small for them", async (_name, stretch) => {
  const { path } = new model.Path(outlinePath({ x: 0, y: 0, w: 92, h: 92, rx: 12, ry: 12 }));
  for (const own of [{ rx: 12, ry: 12 }, { type: "path", path } as never]) {
    const frame = shape("frame", { width: 92, height: 92, ...own });
    open = await openDesign([{ elements: [shape("photo", { width: 200, height: 200, clipPath: { ...frame, absolutePositioned: true } as never }), frame] }]);
    const { bridge, object } = open;
    bridge.selectLayer("frame");
    for (const scales of [{ scaleX: 0.1 }, { scaleX: 1 }, { scaleY: 0.1 }, { scaleX: 3 }, { scaleY: 1 }]) stretch(open, scales);
    for (const stretched of [object("frame"), object("photo").clipPath as model.FabricObject]) {
      const { rx, ry } = cornerBox(stretched)!;
      expect([stretched.scaleX, rx, ry].map((value) => Math.round(value * 100) / 100)).toEqual([3, 4, 12]);
    }
    await open.close();
  }
  open = undefined;
});

test("a picture in a frame is seen to follow while the frame's corners are pulled", async () => {
  const frame = shape("frame", { left: 50, top: 50, width: 100, height: 100 });
  const photo = shape("photo", { left: 0, top: 0, width: 200, height: 200, fill: "#ff0000", clipPath: { ...frame, absolutePositioned: true } as never });
  // So many that what stands still is drawn once.
  const others = Array.from({ length: 8 }, (_shape, index) => shape(`other-${index}`, { left: 300 }));
  open = await openDesign([{ elements: [...others, photo, { ...frame, opacity: 0 }] }]);
  const { bridge, canvas } = open;
  bridge.selectLayer("frame");
  const nearCorner = (radius: number) => {
    bridge.setCornerRadius(radius, false);
    canvas.renderAll();
    return canvas.getContext().getImageData(61, 61, 1, 1).data[3];
  };
  expect([0, 50].map(nearCorner)).toEqual([255, 0]);
});
