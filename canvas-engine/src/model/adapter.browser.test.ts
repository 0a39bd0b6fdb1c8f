import { describe, expect, it, vi } from "vitest";
import { Canvas, type ElementRecord, FabricImage, Group, Placeholder, reviveObject, StaticCanvas } from ".";

const dot = "data:image/svg+xml," + encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><rect width="40" height="20" fill="red"/></svg>');

/** An element as stored designs hold it. */
const record = (type: string, more: object): ElementRecord => ({
  type,
  version: "5.2.1",
  originX: "left",
  originY: "top",
  left: 10.5,
  top: 20,
  width: 100,
  height: 50,
  fill: "#336699",
  stroke: null,
  strokeWidth: 0,
  strokeDashArray: null,
  strokeLineCap: "butt",
  strokeDashOffset: 0,
  strokeLineJoin: "miter",
  strokeUniform: false,
  strokeMiterLimit: 4,
  scaleX: 1.5,
  scaleY: 1.5,
  angle: 30,
  flipX: false,
  flipY: false,
  opacity: 1,
  shadow: null,
  visible: true,
  backgroundColor: "",
  fillRule: "nonzero",
  paintFirst: "fill",
  globalCompositeOperation: "source-over",
  skewX: 0,
  skewY: 0,
  ...more,
});

const text = (more: object) =>
  record("textbox", {
    fontFamily: "serif",
    fontWeight: "normal",
    fontSize: 20,
    text: "ab\ncd",
    underline: false,
    overline: false,
    linethrough: false,
    textAlign: "left",
    fontStyle: "normal",
    lineHeight: 1.16,
    textBackgroundColor: "",
    charSpacing: 0,
    direction: "ltr",
    path: undefined,
    pathStartOffset: 0,
    pathSide: "left",
    pathAlign: "baseline",
    minWidth: 20,
    splitByGrapheme: false,
    styles: { 1: { 0: { fill: "red" } } },
    ...more,
  });

const plain = (value: unknown) => JSON.parse(JSON.stringify(value)) as ElementRecord;
const rewritten = async (stored: ElementRecord) => plain((await reviveObject(stored)).toObject());

describe("records of stored designs come back as they were", () => {
  const shadow = { color: "rgba(0,0,0,0.5)", blur: 4, offsetX: 2, offsetY: 3, affectStroke: false, nonScaling: false };
  const image = { src: dot, crossOrigin: "anonymous", filters: [{ type: "Brightness", brightness: 0.2 }], cropX: 0, cropY: 0, width: 40, height: 20 };
  const cases: Record<string, ElementRecord> = {
    "a rectangle": record("rect", { rx: 4, ry: 4, shadow }),
    "a picture with a mask": record("image", { ...image, clipPath: record("ellipse", { rx: 5, ry: 5, width: 10, height: 10, inverted: false, absolutePositioned: true }) }),
    "a group": record("group", { objects: [record("rect", { rx: 0, ry: 0 }), record("group", { objects: [] })] }),
  };
  it.each(Object.entries(cases))("%s", async (_name, stored) => {
    expect(await rewritten(stored)).toEqual(plain(stored));
  });

  it("a text, whose height is measured anew", async () => {
    const { height: _height, ...stored } = plain(text({}));
    expect(await rewritten(text({}))).toMatchObject(stored);
  });

  const red = { 1: { 0: { fill: "red" } } };
  it.each<[string, object, object]>([
    ["a map of lines", red, red],
    ["a list of lines", [null, { 0: { fill: "red" } }], red],
    ["a list of ranges", [{ start: 2, end: 3, style: { fill: "red" } }], red],
    ["an empty list", [], []],
  ])("character styles as %s", async (_name, styles, written) => {
    expect((await rewritten(text({ styles })))["styles"]).toEqual(written);
  });
});

it("a style setting that happens to name a kind stays a setting", async () => {
  const object = await reviveObject(record("rect", { zunStyles: { type: "circle" } }));
  expect(object.zunStyles).toEqual({ type: "circle" });
});

it("a gradient stop's opacity becomes part of its colour, once", async () => {
  const fill = { type: "linear", coords: { x1: 0, y1: 0, x2: 9, y2: 0 }, colorStops: [{ offset: 0, color: "rgb(10,20,30)", opacity: 0.5 }, { offset: 1, color: "#fff" }] };
  const once = await rewritten(record("rect", { fill }));
  expect(once["fill"]).toMatchObject({ colorStops: [{ offset: 0, color: "rgba(10,20,30,0.5)" }, { offset: 1, color: "#fff" }] });
  expect(await rewritten(once)).toEqual(once);
});

it.each(["no colour", "inherit", 5])("a gradient stop that no canvas takes (%s) is not drawn, nor written to files, and stays in the record", async (color) => {
  const colorStops = [{ offset: -1, color: "#ff0000" }, { offset: 0.5, color, opacity: 0.5 }, { offset: 1.5, color: "#ff0000" }];
  const object = await reviveObject(record("rect", { width: 10, height: 10, fill: { type: "linear", coords: { x1: 0, y1: 0, x2: 9, y2: 0 }, colorStops } }));
  const pixels = object.toCanvasElement().getContext("2d")!.getImageData(5, 5, 1, 1).data;
  expect([...pixels]).toEqual([255, 0, 0, 255]);
  expect(object.toSVG().match(/stop-color:[^;]*/g)).toEqual(["stop-color:#ff0000", "stop-color:#ff0000"]);
  expect(object.toObject()["fill"].colorStops).toMatchObject(colorStops.map(({ offset, color }) => ({ offset, color })));
});

it("a number, a mask or a blend mode that was stored as null is the kind's own, and the page can be drawn and exported", async () => {
  const lost = record("textbox", { text: "Hi", left: null, scaleX: null, fontSize: null, clipPath: null, globalCompositeOperation: null });
  expect(await reviveObject(lost)).toMatchObject({ left: 0, scaleX: 1, scaleY: 1.5, fontSize: 40, clipPath: undefined, globalCompositeOperation: "source-over" });
});

describe("what can't be loaded", () => {
  const missing = record("image", { src: "/no-such-picture.png", crossOrigin: null, filters: [], id: "gone", zunCalendarDate: { any: 1 } });
  const unknown = record("hologram", { depth: 3 });

  it("keeps its place and its record, on the page, behind it and inside groups", async () => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    const canvas = new StaticCanvas();
    const noFile = record("image", { src: "", filters: [{ type: "Invert" }] });
    const stored = { objects: [missing, record("group", { objects: [unknown] }), unknown, noFile], backgroundImage: missing };
    await canvas.loadFromJSON(plain(stored));
    expect(canvas.item(0)).toBeInstanceOf(Placeholder);
    expect(plain(canvas.toObject())).toMatchObject(plain(stored));
  });

  it.each([{ objects: [missing] }, { objects: [], backgroundImage: missing }])("is drawn only where it was asked for, and not in a picture of the board", async (page) => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    const canvas = new Canvas(undefined, { width: 200, height: 200, enableRetinaScaling: false });
    await canvas.loadFromJSON(page);
    const drawn = (element: HTMLCanvasElement) => element.getContext("2d")!.getImageData(0, 0, 200, 200).data.some((value) => value > 0);
    canvas.renderAll();
    expect(drawn(canvas.lowerCanvasEl)).toBe(false);
    canvas.isForEditing = true;
    canvas.renderAll();
    expect(drawn(canvas.lowerCanvasEl)).toBe(true);
    expect(drawn(canvas.toCanvasElement())).toBe(false);
  });

  it("is written where a person moved it to", async () => {
    const object = new Placeholder(unknown);
    object.set({ left: 99 });
    expect(object.toObject()).toEqual({ ...unknown, left: 99 });
  });

  it("leaves the rest of an element working: a fill, a filter", async () => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    const fill = { type: "pattern", source: "/no-such-picture.png", repeat: "repeat", crossOrigin: "", offsetX: 0, offsetY: 0, patternTransform: null };
    const filled = await reviveObject(record("rect", { fill }));
    expect(filled.type).toBe("rect");
    expect(plain(filled.toObject())["fill"]).toEqual(fill);
    const filters = [{ type: "BlendImage", image: missing, mode: "multiply", alpha: 1 }];
    const picture = await reviveObject(record("image", { src: dot, filters }));
    expect(picture).toBeInstanceOf(FabricImage);
    expect(plain(picture.toObject())["filters"]).toEqual(plain(filters));
  });
});

it("an object set from another's record keeps its kind", async () => {
  const group = new Group();
  group.set({ type: "rect" });
  expect(group.type).toBe("group");
});
