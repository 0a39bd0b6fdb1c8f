import { model } from "@wenucraft/canvas-engine";
import { afterEach, expect, test } from "vitest";
import { openDesign, shape } from "../../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

let open: Open;
afterEach(() => open.close());

/** A picture file whose left half is red and whose right half is green. */
function file(width: number, height: number): string {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const ctx = canvas.getContext("2d")!;
  ctx.fillStyle = "#ff0000";
  ctx.fillRect(0, 0, width / 2, height);
  ctx.fillStyle = "#00ff00";
  ctx.fillRect(width / 2, 0, width / 2, height);
  return canvas.toDataURL();
}

const photo = (more: object = {}) => shape("photo", { type: "image", src: file(200, 100), width: 200, height: 100, left: 100, top: 100, zunElementType: "image", filters: [], ...more });
const picture = () => open.object("photo") as model.FabricImage;
const chosen = { url: file(50, 50), name: "Rose.png", mime: "image/png" };

test("another picture takes the old one's box, flips and filters, and nothing of its file", async () => {
  const old = { flipX: true, scaleX: 2, scaleY: 2, cropX: 20, width: 100, stroke: "#ffffff", strokeWidth: 10, strokeUniform: true, zunMineType: "image/gif", zunColors: ["#FF0000"], spriteSrc: file(400, 100), zunFrameTime: 40 };
  open = await openDesign([{ elements: [shape("below"), photo({ ...old, filters: [{ type: "Invert" }] }), shape("above")] }]);
  const { bridge } = open;
  bridge.selectLayer("photo");
  const centre = picture().getCenterPoint();
  expect(await bridge.replaceImage(null)).toBe(false);
  expect(await bridge.replaceImage({ ...chosen, url: "data:image/png;base64,AAAA" })).toBe(false);
  expect(bridge.canUndo()).toBe(false);

  expect(await bridge.replaceImage(Promise.resolve(chosen))).toBe(true);
  expect(picture()).toMatchObject({ width: 50, height: 50, scaleX: 4, scaleY: 4, flipX: true, cropX: 0, zunMineType: "image/png", zunName: "Rose.png" });
  expect(picture().getCenterPoint().distanceFrom(centre)).toBeCloseTo(0);
  const stored = open.canvas.toObject().objects[1];
  expect(JSON.parse(JSON.stringify(stored))).toMatchObject({ id: "photo", src: chosen.url, filters: [{ type: "Invert" }] });
  for (const gone of ["spriteSrc", "zunFrameTime", "zunColors", "videoSrc"]) expect(stored[gone] ?? null).toBeNull();
  await bridge.undo();
  expect(picture()).toMatchObject({ width: 100, cropX: 20, zunMineType: "image/gif" });
});

test("another picture has the old one's border, as wide as it was on the page", async () => {
  open = await openDesign([{ elements: [photo({ scaleX: 0.1, scaleY: 0.1 })] }]);
  const { bridge } = open;
  bridge.selectLayer("photo");
  bridge.setStroke({ on: true, width: 6 });
  await bridge.replaceImage(chosen);
  const { scaleX, strokeWidth, zunStyles } = picture();
  expect([scaleX, strokeWidth, zunStyles!.strokeValue]).toEqual([0.2, 30, 30]);
});

test("a picture that was chosen slowly goes to the element it was chosen for, also after undo", async () => {
  open = await openDesign([{ elements: [photo(), shape("other")] }, {}]);
  const { bridge } = open;
  bridge.selectLayer("photo");
  bridge.apply({ angle: 20 });
  let choose = (_picture: typeof chosen) => {};
  const replaced = bridge.replaceImage(new Promise((resolve) => (choose = resolve)));
  await bridge.undo();
  bridge.selectLayer("other");
  choose(chosen);
  expect(await replaced).toBe(true);
  expect(picture()).toMatchObject({ angle: 0, width: 50 });

  bridge.selectLayer("photo");
  const late = bridge.replaceImage(new Promise((resolve) => (choose = resolve)));
  open.store.goToPage(1);
  await open.draw();
  choose(chosen);
  await expect(late).rejects.toThrow("no longer open");
});

test.each([
  ["fit", 0, { left: 0, width: 400, height: 200 }],
  ["fill", 0, { top: 0, width: 600, height: 300 }],
  ["fit", 90, { top: 0, width: 150, height: 300 }],
] as const)("%s, turned by %i°", async (mode, angle, box) => {
  open = await openDesign([{ elements: [photo({ angle, stroke: "#000000", strokeWidth: 0 })] }]);
  open.bridge.selectLayer("photo");
  open.bridge.fitImageToPage(mode);
  const found = picture().getBoundingRect();
  for (const [side, value] of Object.entries(box)) expect(found[side as keyof typeof found]).toBeCloseTo(value, 3);
  const { x, y } = picture().getCenterPoint();
  expect([x, y].map(Math.round)).toEqual([200, 150]);
});

test("a picture with the page's shape leaves no light line along its edges, though the sides of both are rounded", async () => {
  // 4.25 × 5.5 in
  open = await openDesign([{ elements: [photo()] }], {}, { width: 386, height: 500 });
  const { bridge, canvas } = open;
  const missing = (object: model.FabricObject) => {
    const { x, y } = object.getCenterPoint();
    return Math.max(0, 193 - object.getScaledWidth() / 2 + Math.abs(x - 193), 250 - object.getScaledHeight() / 2 + Math.abs(y - 250));
  };
  bridge.selectLayer("photo");
  await bridge.replaceImage({ ...chosen, url: file(1275, 1650) });
  bridge.fitImageToPage("fit");
  expect(missing(picture())).toBeCloseTo(0, 6);
  await bridge.replaceImage({ ...chosen, url: file(683, 883) });
  expect(missing(picture())).toBeCloseTo(0, 6);
  await bridge.setBackgroundImage(file(1275, 1650), "fit");
  expect(missing(canvas.backgroundImage as model.FabricImage)).toBeCloseTo(0, 6);
});

/** Where a point of the file lies on the page. */
const onPage = (x: number, y: number) => {
  const { cropX, cropY, width, height } = picture();
  return new model.Point(x - cropX - width / 2, y - cropY - height / 2).transform(picture().calcTransformMatrix());
};

test("cropping moves nothing that stays in sight, and can be taken back whole", async () => {
  open = await openDesign([{ elements: [photo({ angle: 30, flipX: true, scaleX: 1.5, scaleY: 0.5 })] }]);
  const { bridge } = open;
  bridge.selectLayer("photo");
  expect(bridge.cropInfo()).toMatchObject({ fullWidth: 200, fullHeight: 100, x: 0, y: 0, width: 200, height: 100 });
  const before = onPage(90, 50);
  bridge.setCrop({ x: 80.5, y: 40, width: 900, height: 0 });
  expect(bridge.cropInfo()).toMatchObject({ x: 80.5, y: 40, width: 119.5, height: 1 });
  expect(onPage(90, 50).distanceFrom(before)).toBeCloseTo(0);
  bridge.setCrop({ x: 0, y: 0, width: 200, height: 100 });
  expect(onPage(90, 50).distanceFrom(before)).toBeCloseTo(0);
});

test("a box that is larger than its file is cropped in the file's pixels, and looks as before", async () => {
  open = await openDesign([{ elements: [photo({ width: 800, height: 200, scaleX: 0.25, scaleY: 0.25 })] }]);
  const { bridge } = open;
  bridge.selectLayer("photo");
  const { url: _, ...info } = bridge.cropInfo()!;
  expect(info).toMatchObject({ x: 0, width: 200, height: 100 });
  bridge.setCrop(info);
  expect(picture().getScaledWidth()).toBeCloseTo(200);
  expect(picture().getScaledHeight()).toBeCloseTo(50);
});
