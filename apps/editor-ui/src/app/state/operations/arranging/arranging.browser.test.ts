import { model, withMembers } from "@wenucraft/canvas-engine";
import { afterEach, describe, expect, test } from "vitest";
import { openDesign, shape, words } from "../../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

describe("arranging", () => {
  let open: Open;
  afterEach(() => open.close());

  const ids = () => open.canvas.getObjects().map(({ id }) => id);
  const lefts = () => open.canvas.getObjects().map((object) => Math.round(object.getBoundingRect().left));
  const selected = () => open.canvas.getActiveObjects().map(({ id }) => id);

  test("several elements line up and spread as one step each, and stay selected", async () => {
    open = await openDesign([{ elements: [shape("a", { left: 0, width: 10 }), shape("b", { left: 20, width: 10 }), shape("c", { left: 100, width: 30 })] }]);
    const { bridge } = open;
    bridge.selectAll();
    bridge.distributeSelected("horizontal");
    expect(lefts()).toEqual([0, 50, 100]);
    bridge.alignSelected("right");
    expect(lefts()).toEqual([120, 120, 100]);
    expect(selected()).toEqual(["a", "b", "c"]);
    await bridge.undo();
    expect(lefts()).toEqual([0, 50, 100]);
  });

  test("a line lines up by its ends, with others and with the page", async () => {
    open = await openDesign([{ elements: [shape("box", { left: 20 })] }]);
    const { bridge, canvas } = open;
    await bridge.addShape("line");
    const line = canvas.getActiveObject()!;
    const start = () => line.getCenterPoint().x - (line.width * line.scaleX) / 2;
    bridge.alignToPage("left");
    expect(start()).toBeCloseTo(0);
    bridge.nudge(50, 0);
    bridge.selectAll();
    bridge.alignSelected("left");
    bridge.selectLayer("box");
    expect(start()).toBeCloseTo(20);
    // Turned upright, it lines up by its thickness.
    bridge.selectLayer(line.id!);
    bridge.rotateBy(90);
    bridge.alignToPage("left");
    expect(line.getCenterPoint().x).toBeCloseTo(2);
  });

  test("masked pictures spread and line up by what is seen of them, and keep their places in their masks", async () => {
    const pairs = [0, 50, 200].flatMap((left) => {
      const mask = shape(`mask ${left}`, { left });
      return [mask, shape(`photo ${left}`, { left: left - 20, width: 80, clipPath: { ...mask, absolutePositioned: true } })];
    });
    open = await openDesign([{ elements: [...pairs, shape("card", { left: 300 })] }]);
    open.bridge.selectAll();
    open.bridge.distributeSelected("horizontal");
    expect(lefts()).toEqual([0, -20, 100, 80, 200, 180, 300]);
    open.bridge.alignSelected("left");
    expect(lefts()).toEqual([0, -20, 0, -20, 0, -20, 0]);
    // Alone, the two line up with each other.
    open.canvas.setActiveObject(new model.ActiveSelection(open.canvas.getObjects().slice(0, 2)));
    open.bridge.alignSelected("left");
    expect(lefts()).toEqual([-20, -20, 0, -20, 0, -20, 0]);
  });

  test("grouped portraits line up, spread and are centred by what is seen of them", async () => {
    const pairs = [0, 50, 200].flatMap((left, index) => {
      const mask = shape(`mask ${left}`, { left });
      return [mask, shape(`photo ${left}`, { left, top: -10 * index, width: 80 + 20 * index, height: 90, clipPath: { ...mask, absolutePositioned: true } })];
    });
    open = await openDesign([{ elements: pairs }]);
    const { bridge, canvas } = open;
    const objects = canvas.getObjects();
    for (const first of [0, 2, 4]) {
      canvas.setActiveObject(new model.ActiveSelection(objects.slice(first, first + 2)));
      bridge.group();
    }
    bridge.selectAll();
    bridge.distributeSelected("horizontal");
    bridge.alignSelected("top");
    bridge.deselect();
    const centres = () => withMembers(canvas.getObjects()).filter(({ id }) => id?.startsWith("mask")).map((mask) => mask.getCenterPoint());
    const [{ x, y }] = centres();
    expect(centres().map((centre) => [Math.round(centre.x - x), Math.round(centre.y - y)])).toEqual([[0, 0], [100, 0], [200, 0]]);
    bridge.selectAll();
    bridge.group();
    bridge.alignToPage("horizontal_center");
    expect(centres()[1].x).toBeCloseTo(canvas.zun_canvas_width / 2);
  });

  test("a run of nudges is one step; undo right after takes back the run alone", async () => {
    open = await openDesign([{ elements: [shape("a")] }]);
    const { bridge } = open;
    bridge.selectLayer("a");
    bridge.rotateBy(-90);
    for (let press = 0; press < 3; press += 1) bridge.nudge(5, 0);
    await bridge.undo();
    expect(bridge.canUndo()).toBe(true);
    expect(open.object("a").angle).toBe(270);
    bridge.selectLayer("a");
    expect(bridge.selection()).toMatchObject({ left: 20, top: 60, angle: 270 });
  });

  test("a text that is typed is selected as a whole by its row", async () => {
    open = await openDesign([{ elements: [words("title", "Tea")] }]);
    open.bridge.selectLayer("title");
    (open.object("title") as model.IText).enterEditing();
    open.bridge.selectLayer("title");
    expect([selected(), open.bridge.isEditingText()]).toEqual([["title"], false]);
  });

  test("a group stands where its topmost member stood, and comes apart as it was", async () => {
    open = await openDesign([{ elements: [shape("a", { left: 10 }), shape("b", { left: 70, angle: 45 }), shape("c"), shape("d")] }]);
    const { bridge, canvas } = open;
    const before = lefts();
    expect(bridge.group()).toBe(false);
    canvas.setActiveObject(open.object("c"));
    bridge.selectNext(1);
    expect(selected()).toEqual(["b"]);
    bridge.toggleLayerLock("d");
    bridge.toggleLayerVisible("b");
    bridge.selectAll();
    expect(selected()).toEqual(["a", "c"]);
    expect(bridge.group()).toBe(true);
    expect(ids()).toEqual(["b", bridge.selection()!.id, "d"]);
    expect(bridge.layers()[1]).toMatchObject({ label: "Group", zunType: "group", selected: true });
    expect(bridge.ungroup()).toBe(true);
    expect(ids()).toEqual(["b", "a", "c", "d"]);
    expect(lefts()).toEqual([before[1], before[0], before[2], before[3]]);
    expect([bridge.showAll(), bridge.unlockAll(), bridge.unlockAll()]).toEqual([1, 1, 0]);
  });

  test("a photo in a text of a group stays there as the group moves, also where that text follows one outside", async () => {
    const mask = words("mask", "Tea", { zunFlowObjectId: "leader" });
    const photo = shape("photo", { clipPath: { ...mask, absolutePositioned: true } });
    open = await openDesign([{ elements: [words("leader", "Tea"), shape("group", { type: "group", zunElementType: "group", objects: [mask, photo] })] }]);
    open.bridge.selectLayer("group");
    open.bridge.apply({ left: 70 });
    const [text, picture] = (open.object("group") as model.Group).getObjects();
    expect(picture!.clipPath!.getCenterPoint().distanceFrom(text!.getCenterPoint())).toBeLessThan(0.01);
  });

  test("what is locked or hidden in the list of layers leaves the selected ones, a picture with its mask", async () => {
    const mask = shape("mask");
    const photo = shape("photo", { clipPath: { ...mask, absolutePositioned: true } });
    open = await openDesign([{ elements: [shape("a"), shape("b"), shape("c"), mask, photo] }]);
    const { bridge } = open;
    bridge.selectAll();
    bridge.toggleLayerLock("mask");
    expect(selected()).toEqual(["a", "b", "c"]);
    bridge.toggleLayerVisible("a");
    expect(selected()).toEqual(["b", "c"]);
    bridge.toggleLayerVisible("a");
    bridge.toggleLayerLock("b");
    expect(selected()).toEqual(["c"]);
    bridge.toggleLayerLock("c");
    expect(selected()).toEqual(["c"]);
  });

  test("a grouped card keeps its ground when its words get another colour", async () => {
    open = await openDesign([{ elements: [shape("card", { left: 100.1, width: 200 }), words("name", "Ania", { left: 110.1, width: 100 })] }]);
    open.bridge.selectAll();
    open.bridge.group();
    open.bridge.apply({ fill: "#cc3300" });
    open.bridge.ungroup();
    expect(open.canvas.getObjects().map(({ fill }) => fill)).toEqual(["#112233", "#cc3300"]);
  });

  test("copied groups whose members once kept their ids come apart into elements of their own", async () => {
    const group = (id: string) => shape(id, { type: "group", zunElementType: "group", objects: [shape("a"), words("b", "Tea", { zunFlowObjectId: "a" })] });
    open = await openDesign([{ elements: [group("original"), group("copy")] }]);
    const { bridge } = open;
    for (const id of ["original", "copy"]) {
      bridge.selectLayer(id);
      bridge.ungroup();
    }
    expect(ids().slice(0, 2)).toEqual(["a", "b"]);
    expect(new Set(ids()).size).toBe(4);
    expect(open.canvas.item(3).zunFlowObjectId).toBe(ids()[2]);
  });

  test("a size that is typed in is the size shown", async () => {
    open = await openDesign([{ elements: [shape("a", { width: 100, scaleY: 2 }), words("t", "Tea", { scaleX: 2, scaleY: 2 })] }]);
    const { bridge } = open;
    bridge.selectLayer("a");
    bridge.setSize({ width: 200 }, true);
    expect(open.object("a")).toMatchObject({ scaleX: 2, scaleY: 4 });
    bridge.setSize({ height: 0, width: -5 }, false);
    expect(bridge.selection()).toMatchObject({ width: 200, height: 160 });
    bridge.selectLayer("t");
    bridge.setSize({ width: 300, height: 999 }, false);
    expect(open.object("t")).toMatchObject({ width: 150, scaleX: 2, scaleY: 2 });
  });

  test.each([true, false])("a line becomes as long as is typed (ratio kept: %s)", async (keepRatio) => {
    open = await openDesign([{ elements: [] }]);
    const { bridge } = open;
    await bridge.addShape("line");
    bridge.setSize({ width: 300 }, keepRatio);
    bridge.setSize({ height: 20 }, keepRatio);
    expect(bridge.selection()).toMatchObject({ width: 300, height: 0 });
  });

  test("layers are listed as the eye sees them and move in the stack", async () => {
    const long = `  A   long\nline ${"of words ".repeat(5)}`;
    open = await openDesign([{ elements: [shape("a", { zunName: "" }), words("b", long), shape("c")] }]);
    const { bridge } = open;
    expect(bridge.layers().map(({ label, index }) => [label, index])).toEqual([["c", 2], ["A long line of words of words of", 1], ["shape", 0]]);
    bridge.moveLayerTo("a", 99);
    bridge.moveLayer("b", true);
    expect(ids()).toEqual(["c", "b", "a"]);
    bridge.selectLayer("a");
    expect([bridge.takeSelectedFromPanel(), bridge.takeSelectedFromPanel()]).toEqual([true, false]);
    bridge.order("send_to_back");
    expect(bridge.layers().map(({ id, selected: chosen }) => [id, chosen])).toEqual([["b", false], ["c", false], ["a", true]]);
    await bridge.undo();
    expect(ids()).toEqual(["c", "b", "a"]);
  });

  test("the lines of the bleed are no step on the way up, and the topmost element has no further to go", async () => {
    open = await openDesign([{ elements: [shape("a"), shape("b")] }]);
    const { bridge, canvas } = open;
    canvas.add(Object.assign(new model.Group([]), { id: "lines", excludeFromExport: true }));
    bridge.markClean();
    bridge.selectLayer("b");
    for (const order of ["bring_forward", "bring_to_front"] as const) bridge.order(order);
    bridge.moveLayer("b", true);
    bridge.moveLayerTo("b", 2);
    expect([ids(), bridge.dirty(), bridge.canUndo()]).toEqual([["a", "b", "lines"], false, false]);
    bridge.moveLayer("a", true);
    expect([ids(), bridge.dirty()]).toEqual([["b", "a", "lines"], true]);
  });

  test("copies cascade from where the element stood; what was cut comes back", async () => {
    open = await openDesign([{ elements: [shape("a")] }]);
    const { bridge } = open;
    await bridge.paste();
    expect(bridge.dirty()).toBe(false);
    bridge.selectLayer("a");
    bridge.copy();
    await bridge.paste();
    await bridge.paste();
    expect(lefts()).toEqual([20, 60, 100]);
    expect(new Set(ids()).size).toBe(3);
    bridge.selectAll();
    bridge.cut();
    expect([ids(), bridge.selection()]).toEqual([[], null]);
    await bridge.undo();
    expect(lefts()).toEqual([20, 60, 100]);
    bridge.selectAll();
    bridge.deleteSelected();
    expect(ids()).toEqual([]);
  });

  test("a headline is cut without the photo that it shows and the text that repeats it, and seen as long as it has no photo", async () => {
    const headline = words("t", "Tea", { opacity: 0, zunStyles: { clipToInverted: true } });
    open = await openDesign([{ elements: [headline, words("copy", "Tea", { zunFlowObjectId: "t" }), shape("photo", { clipPath: { ...headline, absolutePositioned: true, inverted: true } })] }]);
    const { bridge } = open;
    bridge.selectLayer("t");
    bridge.cut();
    expect(ids()).toEqual(["copy", "photo"]);
    await bridge.paste();
    expect(open.canvas.item(2)).toMatchObject({ text: "Tea", opacity: 1 });

    await bridge.undo();
    await bridge.undo();
    bridge.selectLayer("photo");
    bridge.cut();
    expect(open.object("t").opacity).toBe(1);
    await bridge.paste();
    expect(open.object("t")).toMatchObject({ opacity: 0, zunStyles: { clipToInverted: true } });
  });

  test("a bought pattern takes its rectangle along, alone and among others", async () => {
    const rectangle = { type: "rect", id: "r", left: 130, top: 90, width: 60, height: 40, strokeWidth: 0 };
    open = await openDesign([{ elements: [words("p", "Tea", { type: "textboxPattern", left: 100, top: 80, width: 60, imagePatternRect: rectangle }), shape("a", { left: 300 })] }]);
    const { bridge } = open;
    const pattern = open.object("p") as model.FabricObject & { imagePatternRect: model.FabricObject };
    /** Where the rectangle's middle lies, seen from the pattern. */
    const seen = () => pattern.imagePatternRect.getCenterPoint().transform(model.util.invertTransform(pattern.calcTransformMatrix()));
    const before = seen();
    const steps: [string, () => void][] = [
      ["alone", () => bridge.selectLayer("p")],
      ["nudged", () => bridge.nudge(5, 5)],
      ["turned", () => bridge.rotateBy(90)],
      ["sized", () => bridge.setSize({ height: 90 }, true)],
      ["placed", () => bridge.apply({ left: 200, top: 10, angle: 20 })],
      ["among others", () => bridge.selectAll()],
      ["turned among others", () => bridge.rotateBy(90)],
      ["moved among others", () => bridge.apply({ left: 40 })],
      ["lined up", () => bridge.alignSelected("top")],
      ["alone again", () => bridge.clearSelection()],
    ];
    for (const [step, take] of steps) {
      take();
      expect(seen().distanceFrom(before), step).toBeCloseTo(0);
    }
  });
});
