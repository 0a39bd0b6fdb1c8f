import { model } from "@wenucraft/canvas-engine";
import { afterEach, expect, test } from "vitest";
import { openDesign, picture, shape, words } from "../../testing";

let open: Awaited<ReturnType<typeof openDesign>>;
afterEach(() => open.close());

const shadow = { color: "#000000", offsetX: 10, offsetY: 0, blur: 0 };
const at = (picture: HTMLCanvasElement, x: number, y: number) => [...picture.getContext("2d")!.getImageData(x, y, 1, 1).data];

test.each(["destination-out", "color-dodge"] as const)("an element comes with its shadow and without its blend mode, %s, with the same pixels at every zoom; the board stays as it was", async (globalCompositeOperation) => {
  open = await openDesign([{ elements: [shape("below", { fill: "#ff0000" }), shape("a", { fill: "#0000ff", globalCompositeOperation, shadow })] }]);
  const { bridge, canvas, engine, store } = open;
  bridge.selectLayer("a");
  expect(bridge.selectedPicture()).toEqual({ name: "a", width: 40, height: 40 });
  canvas.renderAll();
  const before = [canvas.viewportTransform, canvas.getObjects().length, canvas.lowerCanvasEl.toDataURL()];
  const picture = bridge.drawSelected(2)!;
  canvas.renderAll();
  expect([canvas.viewportTransform, canvas.getObjects().length, canvas.lowerCanvasEl.toDataURL()]).toEqual(before);
  expect([picture.width, picture.height, at(picture, 40, 40), at(picture, 90, 40)]).toEqual([100, 80, [0, 0, 255, 255], [0, 0, 0, 255]]);
  const { width, height } = store.document()!;
  engine.setDimensions({ width, height, zoom: 0.3 });
  expect(bridge.drawSelected(2)!.toDataURL()).toBe(picture.toDataURL());
});

test("several elements keep their places and their order, and nothing else shows", async () => {
  const between = shape("between", { left: 70, fill: "#00ff00" });
  open = await openDesign([{ elements: [shape("low", { fill: "#ff0000" }), between, shape("high", { left: 40, width: 80, top: 30, fill: "#0000ff" })] }]);
  const { bridge, canvas, object } = open;
  canvas.setActiveObject(new model.ActiveSelection([object("high"), object("low")], { canvas }));
  expect(bridge.selectedPicture()).toEqual({ name: "2 elements together", width: 100, height: 50 });
  const picture = bridge.drawSelected(1)!;
  expect([picture.width, picture.height, at(picture, 5, 5), at(picture, 30, 20), at(picture, 60, 5)]).toEqual([100, 50, [255, 0, 0, 255], [0, 0, 255, 255], [0, 0, 0, 0]]);
});

test.each([[0.06, 1], [0.5, 1], [0.3, 2], [0.7, 3]])("an element that was dragged %d off the whole units is filled up to its edges at %i×", async (off, scale) => {
  open = await openDesign([{ elements: [shape("a", { left: 20 + off, top: 30 + off, width: 150, height: 100 })] }]);
  open.bridge.selectLayer("a");
  const picture = open.bridge.drawSelected(scale)!;
  const [right, bottom] = [150 * scale - 1, 100 * scale - 1];
  expect([picture.width - 1, picture.height - 1]).toEqual([right, bottom]);
  for (const [x, y] of [[0, 0], [right, bottom]] as const) expect(at(picture, x, y)).toEqual([17, 34, 51, 255]);
});

test.each([1, 2, 3])("no light line shows at %i× along a shape or an outline that ends between two pixels, nor where a box has room to spare", async (scale) => {
  const looks = [{}, { zunStyles: { strokeLayers: [{ color: "#ffcc00", width: 3 }] } }, { strokeWidth: 6 }];
  open = await openDesign([{ elements: looks.map((look, index) => shape(`${index}`, { width: 100.4, height: 80.6, ...look })) }]);
  for (const { id } of open.canvas.getObjects()) {
    open.bridge.selectLayer(id!);
    const picture = open.bridge.drawSelected(scale)!;
    const [right, bottom] = [picture.width - 1, picture.height - 1];
    for (const [x, y] of [[0, 40], [40, 0], [right, 40], [40, bottom]] as const) expect(at(picture, x, y)[3]).toBe(255);
  }
});

test("a thin line that is sharp on the page stays sharp beside an element that lies between two pixels", async () => {
  open = await openDesign([{ elements: [shape("photo", { left: 20.5, top: 30.5 }), shape("line", { left: 80, top: 40, width: 1 })] }]);
  const { bridge, canvas } = open;
  canvas.setActiveObject(new model.ActiveSelection(canvas.getObjects(), { canvas }));
  const picture = bridge.drawSelected(1)!;
  expect([59, 60, 61].map((x) => at(picture, x, 25)[3])).toEqual([0, 255, 0]);
});

test("what has empty room around it, such as a cut-out photo with an outline, is as large as it is said to be", async () => {
  const cutOut = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600"><circle cx="400" cy="300" r="100"/></svg>')}`;
  const dot = shape("dot", { left: 150, top: 30, stroke: "#000000", strokeWidth: 12 });
  open = await openDesign([{ elements: [picture("photo", { src: cutOut, width: 800, height: 600, scaleX: 0.2, scaleY: 0.2 }), words("title", "Tea", { width: 300, textAlign: "center" }), dot] }]);
  const { bridge, canvas, object } = open;
  const isAsSaid = () => {
    const { width, height } = bridge.selectedPicture()!;
    const picture = bridge.drawSelected(1)!;
    expect([picture.width, picture.height]).toEqual([width, height]);
  };
  bridge.selectLayer("photo");
  bridge.setStroke({ on: true, width: 5 });
  isAsSaid();
  canvas.setActiveObject(new model.ActiveSelection([object("title"), object("dot")], { canvas }));
  isAsSaid();
});
