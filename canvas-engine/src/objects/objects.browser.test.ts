import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { ActiveSelection, Canvas, type ElementStyles, FabricImage, type FabricObject, Gradient, Group, Line, Path, Rect, Shadow, Textbox, reviveObject, TextPath } from "../model";
import { installOnce } from "../util/install-once";
import { fade } from "./fade";
import { MathCanvas } from "./math-canvas";
import { ObjectHook } from "./object-hook";
import { ToObjectHook } from "./to-object";

beforeAll(() => installOnce(ObjectHook, ToObjectHook));

let canvas: Canvas;

beforeEach(() => {
  canvas = new Canvas(undefined, { width: 600, height: 600 });
});

const text = (id: string, more: object = {}) => new Textbox("one two", { id, width: 200, fontSize: 20, zunElementType: "text", ...more } as object);

describe("records", () => {
  it("carry the document's fields, in groups and masks too, and nothing unlisted", () => {
    const fields = { id: "a", zunStyles: { color: "red" }, zunCalendarDate: { day: 1 } };
    const member = new Rect({ ...fields, zunIndex: 3 } as object);
    const group = new Group([member], { ...fields, clipPath: new Rect(fields as object) } as object);
    const record = group.toObject();
    for (const carrier of [record, record.objects[0], record.clipPath]) {
      expect(carrier).toMatchObject({ ...fields, selectable: true, evented: true, hasControls: true, lockMovementX: false });
      expect(carrier).not.toHaveProperty("locked");
      expect(carrier).not.toHaveProperty("zunIndex");
    }
  });

  it("keep ten digits", () => {
    expect(new Rect({ left: 1 / 3 }).toObject().left).toBe(0.3333333333);
  });
});

describe("flow copies", () => {
  const follow = (more: object) => text("copy", { text: "old", zunFlowObjectId: "leader", fill: "blue", ...more });

  it("look like their leader, keep their colours and stand on its centre at their own scale", () => {
    const leader = text("leader", { left: 100, top: 150, angle: 30, scaleX: 2, scaleY: 2, fontSize: 33, fill: "red" });
    const copies = [follow({ zunFlowObjectPercent: 50 }), follow({})];
    canvas.add(leader, ...copies);
    expect(leader.zunUpdateFlowObject()).toBe(true);
    for (const [copy, scale] of [[copies[0], 1], [copies[1], 2]] as const) {
      expect(copy).toMatchObject({ id: "copy", text: "one two", fontSize: 33, angle: 30, fill: "blue", scaleX: scale, scaleY: scale });
      expect(copy.getCenterPoint().distanceFrom(leader.getCenterPoint())).toBeLessThan(0.001);
    }
    expect(copies[0].zunUpdateFlowObject()).toBe(false);
    expect(new Rect().zunUpdateFlowObject()).toBeUndefined();
  });

  it("follow a leader that is turned within a selection", () => {
    const leader = text("leader", { left: 100, top: 100 });
    const other = new Rect({ left: 300, top: 300, width: 50, height: 50 });
    const copy = follow({ zunFlowObjectPercent: 50 });
    canvas.add(leader, other, copy);
    const selection = new ActiveSelection([leader, other], { canvas });
    canvas.setActiveObject(selection);
    selection.set({ angle: 90, scaleX: 2, scaleY: 2 });
    leader.zunUpdateFlowObject();
    expect(copy.angle).toBeCloseTo(90);
    expect(copy.scaleX).toBeCloseTo(1);
    expect(copy.getCenterPoint().distanceFrom(leader.getCenterPoint())).toBeLessThan(0.001);
  });

  it("don't lay their text out again for a mere move", () => {
    const leader = text("leader");
    const copy = follow({});
    canvas.add(leader, copy);
    leader.zunUpdateFlowObject();
    const layout = vi.spyOn(copy, "initDimensions");
    leader.set({ left: 200 });
    leader.zunUpdateFlowObject();
    expect(layout).not.toHaveBeenCalled();
  });

  it("run along a path of their own", () => {
    const leader = new TextPath("abc", { id: "leader", zunElementType: "text", path: new Path("M 0 0 L 200 50") } as object);
    const copy = new TextPath("x", { zunFlowObjectId: "leader", path: new Path("M 0 0 L 10 10") } as object);
    canvas.add(leader, copy);
    leader.zunUpdateFlowObject();
    expect(copy.path).toBeInstanceOf(Path);
    expect(copy.path).not.toBe(leader.path);
    expect(copy.path!.path).toEqual(leader.path!.path);
    canvas.renderAll();
  });
});

describe("gradients", () => {
  const colours = { gradientStartColor: "#111111", gradientMiddleColor: "#222222", gradientEndColor: "#333333" };
  const fillOf = (styles: ElementStyles): Gradient<"radial"> => {
    const rect = new Rect({ width: 200, height: 100, strokeWidth: 0 });
    rect.zunStyles = { gradientChecked: true, ...colours, ...styles };
    rect.zunUpdateGradient();
    return rect.fill as Gradient<"radial">;
  };
  const stop = (pos: number, color = "#ff0000") => ({ pos, color });

  it.each([
    ["stops at one place move apart", [stop(0), stop(0), stop(100)], [0, 0.0001, 1]],
    ["two stops at the end become the last", [stop(100), stop(100, "#00ff00")], [1]],
    ["one stop is no gradient", [stop(30)], [0, 1]],
    ["what is no list counts as none", "x", [0, 1]],
  ])("%s", (_name, gradientStops, offsets) => {
    expect(fillOf({ gradientStops } as ElementStyles).colorStops.map(({ offset }) => offset)).toEqual(offsets);
  });

  it("has three colours or circles by its style", () => {
    expect(fillOf({ gradientStyle: "linear_3_colors" }).colorStops.map(({ color }) => color)).toEqual(Object.values(colours));
    expect(fillOf({ gradientStyle: "radial", gradientAngle: 90 }).coords).toMatchObject({ x1: 100, y1: 50, r1: 200, r2: 50 });
  });

  it.each([
    [0, { x1: 200, y1: 50, x2: 0, y2: 50 }],
    [45.9, { x1: 170, y1: 85, x2: 30, y2: 15 }],
    [90, { x1: 100, y1: 100, x2: 100, y2: 0 }],
    [30, { x1: 186, y1: 75, x2: 14, y2: 25 }],
  ])("runs across the box at %s degrees", (angle, ends) => {
    expect(MathCanvas.getLinePositionsByAngle(angle, 200, 100)).toEqual(ends);
  });

  it.each([
    ["#ff8000", 0.5, "rgba(255, 128, 0, 0.5)"],
    [" FF8000 ", 0.5, "rgba(255, 128, 0, 0.5)"],
    ["rgba(10,20,30,0.5)", 0.5, "rgba(10, 20, 30, 0.25)"],
    ["RGB(10,20,30)", -1, "rgba(10, 20, 30, 0)"],
    ["red", 0.5, "red"],
    ["#ff8000", 1, "#ff8000"],
  ])("%s at %s fades to %s", (colour, opacity, faded) => expect(fade(colour, opacity)).toBe(faded));
});

it("a locked text can't be selected or typed into until it is unlocked", () => {
  const box = text("a");
  box.lock();
  expect(box).toMatchObject({ locked: true, selectable: false, evented: false, editable: false });
  box.unlock();
  expect(box).toMatchObject({ locked: false, selectable: true, evented: true, editable: true });
});

it("a line shows handles at its ends; one that shows more changes no other line", () => {
  const shown = (line: FabricObject) => Object.keys(line.controls).filter((handle) => line.isControlVisible(handle)).sort();
  const line = new Line([0, 0, 50, 50]);
  line.setControlVisible("tl", true);
  expect(shown(line)).toEqual(["ml", "mr", "mtr", "tl"]);
  expect(shown(new Line([0, 0, 50, 50]))).toEqual(["ml", "mr", "mtr"]);
});

describe("a picture's new source", () => {
  const svg = (width: number) => `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="10"/>`)}`;

  it("is there when the callback runs, and it runs once", async () => {
    const picture = await FabricImage.fromURL(svg(20));
    const before = picture.getElement();
    const callback = vi.fn();
    picture.replaceSrc({ src: svg(30), width: 30, height: 10 }, callback);
    await vi.waitFor(() => expect(callback).toHaveBeenCalledExactlyOnceWith(picture));
    expect(picture.getElement()).not.toBe(before);
    expect(picture.width).toBe(30);
  });
});

it("a masked group shows only what its mask lets through, also when a member casts a shadow", () => {
  const shadow = new Shadow({ color: "red", offsetX: 9 });
  const clipPath = new Rect({ left: -50, top: -50, width: 50, height: 100 });
  canvas.add(new Rect({ width: 100, height: 100, fill: "blue" }), new Group([new Rect({ width: 100, height: 100, shadow })], { clipPath }));
  canvas.renderAll();
  const blueAt = (x: number) => canvas.getContext().getImageData(x, 50, 1, 1).data[2];
  expect([25, 75].map(blueAt)).toEqual([0, 255]);
});

it("a text that stands still is not drawn anew with every frame, whatever the zoom", () => {
  const line = text("a", { text: "wider than a small bitmap", width: 400, fontSize: 41 });
  canvas.add(line);
  canvas.setZoom(1.13);
  canvas.renderAll();
  const draw = vi.spyOn(line, "_render");
  canvas.renderAll();
  expect(draw).not.toHaveBeenCalled();
});

describe("a mirrored object", () => {
  const look = (object: FabricObject) => ({ flipX: object.flipX, flipY: object.flipY, angle: Math.round(object.angle), left: Math.round(object.left), top: Math.round(object.top) });

  it.each([[{ flipX: true }], [{ flipY: true }], [{ flipX: true, flipY: true, angle: 30 }]])("comes out of a selection and a group as it went in: %j", (more) => {
    const canvas = new Canvas();
    const mirrored = new Rect({ left: 20, top: 30, width: 60, height: 20, strokeWidth: 0, ...more });
    const other = new Rect({ left: 200, top: 100, width: 10, height: 10, strokeWidth: 0 });
    canvas.add(mirrored, other);
    const before = look(mirrored);
    canvas.setActiveObject(new ActiveSelection([mirrored, other], { canvas }));
    expect(look(mirrored)).toMatchObject({ flipX: before.flipX, flipY: before.flipY, angle: before.angle });
    canvas.discardActiveObject();
    expect(look(mirrored)).toEqual(before);
    const group = new Group([mirrored, other]);
    group.set({ flipX: true });
    group.removeAll();
    expect(look(mirrored).flipX).toBe(!before.flipX);
  });
});

it("a text on a line follows one that runs along none", async () => {
  const canvas = new Canvas();
  const leader = new Textbox("Tea", { width: 100 });
  const path = { type: "path", path: [["M", 0, 0], ["L", 100, 0]] };
  const follower = (await reviveObject({ type: "textPath", text: "Tea", path, zunFlowObjectId: "a" })) as FabricObject;
  leader.set({ id: "a", zunElementType: "text" });
  canvas.add(leader, follower);
  leader.set({ text: "Cake" });
  leader.zunUpdateFlowObject();
  expect((follower as unknown as { text: string }).text).toBe("Cake");
  expect(follower.get("path")).toBeTruthy();
});
