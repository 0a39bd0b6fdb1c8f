import { model } from "@wenucraft/canvas-engine";
import { afterEach, describe, expect, test, vi } from "vitest";
import { openDesign, shape, words } from "../../testing";
import { checkDrawing } from "./svg-element";

type Open = Awaited<ReturnType<typeof openDesign>>;

const drawing = (body: string, width = 100, height = width) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${body}</svg>`)}`;
const picture = (width: number, height: number) => drawing(`<rect width="${width}" height="${height}" fill="red"/>`, width, height);
/** 4 × 4 pixels, three frames of 50 ms each. */
const GIF = "data:image/gif;base64,R0lGODlhBAAEAIEAAP8AAAD/AAAA/////yH5BAQFAAAALAAAAAAEAAQAAAIKBAgQIECAAAECBQAh+QQEBQAAACwAAAAABAAEAAACCkyYMGHChAkTJgUAIfkEBAUAAAAsAAAAAAQABAAAAgqUKFGiRIkSJUoFADs=";
/** All that can be played of a clip whose pictures can't be decoded. */
const SOUND = "data:audio/wav;base64,UklGRiwAAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YQgAAACAgICAgICAgA==";

describe("adding to a page of 400 × 300", () => {
  let open: Open;
  afterEach(() => open.close());

  const added = () => open.canvas.getActiveObject()!;
  const centre = () => {
    const { x, y } = added().getCenterPoint();
    return [Math.round(x), Math.round(y)];
  };

  test.each<[string, (open: Open) => Promise<unknown>, object]>([
    ["text", ({ bridge }) => bridge.addText(), { type: "textbox", text: "New text", fontFamily: "Helvetica" }],
    ["rectangle", ({ bridge }) => bridge.addShape("rect"), { type: "rect", width: 60, height: 60, fill: "#3b6cf0", zunElementType: "shape" }],
    ["line", ({ bridge }) => bridge.addShape("line"), { type: "line", width: 60, stroke: "#3b6cf0", strokeWidth: 4, fill: null }],
    ["picture wider than half the page", ({ bridge }) => bridge.addImage(picture(800, 100), "wide.svg", "image/svg+xml"), { type: "image", scaleX: 0.25, scaleY: 0.25, zunName: "wide.svg" }],
    ["small picture", ({ bridge }) => bridge.addImage(picture(50, 50), "small.svg", "image/svg+xml"), { scaleX: 1 }],
    ["drawing of one part", ({ bridge }) => bridge.addSvgShape(drawing('<path d="M0 0H50V100Z"/>'), "Star.SVG"), { type: "path", zunName: "Star", perPixelTargetFind: true, zunMineType: "image/svg+xml" }],
    ["drawing that links to pictures", ({ bridge }) => bridge.addSvgShape(drawing('<image href="photo.png" width="9" height="9"/><path d="M0 0H50V100Z"/><image href="data:image/png,broken"/>'), "Sun.svg"), { type: "path" }],
    ["drawing of several parts", ({ bridge }) => bridge.addSvgShape(drawing('<path d="M0 0H9V9Z"/><circle r="5"/>'), "Two"), { type: "group", zunElementType: "shape" }],
  ])("a %s stands in the middle, selected, as one undo step", async (_kind, add, fields) => {
    open = await openDesign([{}]);
    await add(open);
    expect(added()).toMatchObject(fields);
    expect(centre()).toEqual([200, 150]);
    expect(open.bridge.selection()?.id).toBe(added().id);
    await open.bridge.undo();
    expect([open.canvas.size(), open.bridge.canUndo()]).toEqual([0, false]);
  });

  test("a drawing that was checked is placed without being read again, and further ones are elements of their own", async () => {
    open = await openDesign([{}]);
    const url = drawing('<path d="M0 0H50V100Z"/>');
    const reads = vi.spyOn(globalThis, "fetch");
    await checkDrawing(url, "Star");
    await open.bridge.addSvgShape(url, "Star");
    const once = reads.mock.calls.filter(([address]) => address === url).length;
    reads.mockRestore();
    await open.bridge.addSvgShape(url, "Star");
    expect([once, new Set(open.canvas.getObjects()).size]).toEqual([1, 2]);
  });

  test("an icon's outlines grow and shrink with it, can get another colour, and are as wide in every icon's units", async () => {
    open = await openDesign([{}]);
    await open.bridge.addSvgShape(drawing('<path d="M5 5h14v14" fill="none" stroke="currentColor" stroke-width="2.4"/>', 24), "Icon");
    const [{ strokeUniform, strokeWidth }] = added().toObject().objects;
    expect([strokeUniform, Math.round(strokeWidth), Math.round(added().width)]).toEqual([false, 10, 68]);
    expect(open.bridge.selection()!.svg!.colors).toEqual(["#000000"]);
    open.bridge.setShapeColor("#000000", "#cc3300");
    expect(added().toObject().objects).toMatchObject([{ stroke: "#cc3300" }]);
  });

  test("what can't be stored doesn't stay on the page, which can be saved as before", async () => {
    open = await openDesign([{ elements: [shape("a")] }]);
    vi.spyOn(model.Ellipse.prototype, "toObject").mockImplementation(() => {
      throw new Error("toObject is not a function");
    });
    await expect(open.bridge.addShape("ellipse")).rejects.toThrow("not a function");
    vi.restoreAllMocks();
    await vi.waitFor(() => expect(open.bridge.isPageShown()).toBe(true));
    expect(open.bridge.serialisePage()!.elements.map(({ id }) => id)).toEqual(["a"]);
    expect([open.canvas.size(), open.bridge.canUndo()]).toEqual([1, false]);
  });

  test("a code that gets another colour keeps its white ground", async () => {
    open = await openDesign([{}]);
    await open.bridge.addSvgShape(drawing('<rect width="100" height="100" fill="#ffffff"/><path d="M20 20h60v60h-60z" fill="#000000"/>'), "QR");
    expect(open.bridge.selection()!.fill).toBe("#000000");
    open.bridge.apply({ fill: "#cc3300" });
    expect(added().toObject().objects.map(({ fill }: { fill: string }) => fill)).toEqual(["#ffffff", "#cc3300"]);
  });

  test("a dropped picture has its centre where it was dropped, from its first frame", async () => {
    open = await openDesign([{}]);
    open.store.setZoom(2);
    open.engine.setDimensions({ width: 400, height: 300, zoom: 2 });
    const { left, top } = open.canvas.upperCanvasEl.getBoundingClientRect();
    const shown = new Set<string>();
    open.canvas.on("after:render", () => open.canvas.getObjects().forEach((object) => shown.add(String(object.getCenterPoint()))));
    await open.bridge.addImage(picture(20, 20), "dot.svg", "image/svg+xml", open.bridge.pagePoint(left + 100, top + 60));
    expect([...shown]).toEqual(["50,30"]);
  });

  test("of several pictures the last is selected, unless somebody has chosen or drags another element meanwhile", async () => {
    open = await openDesign([{ elements: [shape("a")] }]);
    const add = (after: string | null) => open.bridge.addImage(picture(20, 20), "dot.svg", "image/svg+xml", null, undefined, after);
    const second = await add(await add(null));
    expect(added().id).toBe(second);
    open.bridge.selectLayer("a");
    await add(await add(second));
    expect(added().id).toBe("a");
    open.canvas._currentTransform = { target: open.object("a") } as unknown as model.Transform;
    await add(null);
    expect(added().id).toBe("a");
  });

  test("a picture that can't be read is said to be so, and leaves no step", async () => {
    open = await openDesign([{}]);
    await expect(open.bridge.addImage("data:image/png,broken", "photo.png", "image/png")).rejects.toThrow("could not load photo.png");
    await expect(open.bridge.addImage(SOUND, "phone.mov", "video/mp4")).rejects.toThrow("could not read phone.mov");
    await expect(open.bridge.addSvgShape(drawing("<title>Nothing</title>"), "Empty.svg")).rejects.toThrow("Empty.svg has no shapes in it");
    expect([open.bridge.dirty(), open.bridge.canUndo()]).toEqual([false, false]);
  });

  test("whoever adds a drawing is told what of it isn't there, but for what nobody would see", async () => {
    open = await openDesign([{}]);
    const [path, picture] = ['<path d="M0 0H9V9Z"/>', '<image href="photo.png"/>'];
    expect(await open.bridge.addSvgShape(drawing(path + picture), "Sun")).toBe("Sun was added without its linked pictures, which designs can't show");
    const arrow = '<marker id="tip"><path d="M0 0H9V9Z"/></marker><path d="M0 0H9V9" marker-end="url(#tip)"/>';
    expect(await open.bridge.addSvgShape(drawing(arrow), "Rain")).toBe("Rain was added without its arrowheads: “Image” keeps them");
    expect(await open.bridge.addSvgShape(drawing(`${path}<pattern id="unused">${picture}</pattern><g opacity="0">${picture}</g>`), "Sun")).toBeNull();
  });

  test("a GIF brings a sheet of its frames along, where the host can store one", async () => {
    const storeSprite = vi.fn(async (_design: string, _png: Uint8Array, _name?: string) => ({ ref: "r", url: picture(12, 4), bytes: 1 }));
    open = await openDesign([{}], { storeSprite });
    await open.bridge.addImage(GIF, "dance.gif", "image/gif");
    expect(added()).toMatchObject({ zunMineType: "image/gif", spriteSrc: picture(12, 4), zunFrameTime: 50, width: 4, height: 4 });
    const [design, png, name] = storeSprite.mock.calls[0];
    expect([design, name]).toEqual(["wenu_1", "dance.gif.sprite.png"]);
    const sheet = await createImageBitmap(new Blob([png as Uint8Array<ArrayBuffer>]));
    expect([sheet.width, sheet.height]).toEqual([12, 4]);

    storeSprite.mockRejectedValueOnce(new Error("disk full"));
    await open.bridge.addImage(GIF, "still.gif", "image/gif");
    expect(added()).toMatchObject({ zunName: "still.gif", spriteSrc: null });
  });

  test("another drawing takes a shape's place, turn and id, and fits into its box", async () => {
    const old = shape("star", { left: 100, top: 100, width: 80, height: 40, angle: 30, opacity: 0.5 });
    open = await openDesign([{ elements: [shape("under"), old, words("over", "Tea")] }]);
    const triangle = { id: "triangle", name: "Triangle", d: "M0 0H100V100Z", faces: ["M0 0H50V50Z"] };
    const before = open.object("star").getCenterPoint();
    open.bridge.selectLayer("over");
    expect(await open.bridge.replaceShape(triangle)).toBe(false);
    open.bridge.selectLayer("star");
    expect(await open.bridge.replaceShape(triangle)).toBe(true);
    expect(open.canvas.getObjects().map(({ id }) => id)).toEqual(["under", "star", "over"]);
    expect(open.object("star")).toMatchObject({ type: "group", angle: 30, opacity: 0.5, zunName: "Triangle", zunColors: [] });
    expect(open.object("star").getScaledHeight()).toBeCloseTo(40);
    expect(open.object("star").getCenterPoint().distanceFrom(before)).toBeCloseTo(0);
  });
});
