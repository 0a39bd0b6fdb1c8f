/*
 * Checks on a board in the browser how new elements of each kind come out, how stored copies and
 * failed loads behave, and what thumbnails contain. A board of 1080 by 1080 is opened before each
 * test, and tests that depend on the page's size put their own into the shared `canvas` variable.
 * The `add` helper goes through ElementManager and answers with the next object that lands on that
 * board.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { openBoard } from "../canvas/test-board";
import { Rect, type Canvas, type ElementRecord, type FabricObject, type Group } from "../model";
import { canvasOf } from "../util/surface";
import { CanvasThumb } from "./canvas-thumb";
import { ElementManager, type ElementKind } from "./element-manager";
import type { ElementOptions } from "./element2";
import { GenerateTheOppositeColor } from "./generate-the-opposite-color";
import { TextBox } from "./text-box";

/**
 * The source is a data URL, so pictures of any size load without a server.
 */
const drawing = (width: number, height: number) =>
  "data:image/svg+xml," +
  encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><rect width="${width}" height="${height}"/><rect width="9" height="9"/></svg>`);

let canvas: Canvas;

const nextAdded = () => new Promise<FabricObject>((resolve) => canvas.once("object:added", ({ target }) => resolve(target)));

async function add(kind: ElementKind, options: ElementOptions): Promise<FabricObject> {
  // Listening has to start before the element is made: a group is already on the page when the
  // manager's `add` returns, while a picture lands later. Waiting for the event covers both.
  const added = nextAdded();
  await new ElementManager(canvas).add(kind, options);
  return added;
}

beforeEach(async () => {
  canvas = await openBoard({ width: 1080, height: 1080, zoom: 0.5 });
});

describe("a new text", () => {
  it.each([
    [1080, "", "Enter text here...", 120, 1026],
    [150, "Hi", "Hi", 100, 135],
  ])("on a page %i wide, given '%s', reads '%s' in letters of %i and a box of %i", async (pageWidth, given, text, fontSize, width) => {
    canvas = await openBoard({ width: pageWidth, height: 900 });
    const object = await add("textbox", { isCenter: true, scaleX: 1, scaleY: 1, text: given });
    expect(object).toMatchObject({ text, fontSize, width, zunElementType: "text" });
    // The middle lies at half the page's width, 540 for the first row and 75 for the second.
    expect(object.getCenterPoint().x).toBeCloseTo(pageWidth / 2);
    expect(canvas.getActiveObject()).toBe(object);
  });

  // Each expected colour is ffffff minus the background: 102030 gives efdfcf, and abc is first
  // doubled to aabbcc, which gives 554433. A page without a colour counts as white, so its text is
  // black.
  it.each([
    ["", "#000000"],
    ["#102030", "#efdfcf"],
    ["#abc", "#554433"],
  ])("on a page of the colour '%s' is %s", async (background, color) => {
    canvas.backgroundColor = background;
    expect(await add("textbox", { left: 5, top: 5, text: "Hi" })).toMatchObject({ left: 5, fill: color, zunStyles: { color } });
  });

  it("stays below the print area", async () => {
    const area = new Rect({ width: 9, height: 9 });
    area.id = "printAreaRect";
    canvas.add(area);
    await add("textbox", { text: "Hi" });
    // Objects are drawn in list order, so the last one lies on top. The area was added before the
    // text and must have been raised again.
    expect(canvas.getObjects().at(-1)).toBe(area);
  });
});

// The three fail for different reasons: a colour name, eight digits with an alpha part, and six
// characters that are not hexadecimal.
it.each(["white", "#ffffff80", "#zzzzzz"])("the opposite of %s, which isn't six digits, is black", (color) => {
  expect(GenerateTheOppositeColor.invertColor(color)).toBe("#000000");
});

it("copies of stored texts are added without a change to what was stored", async () => {
  const stored = [{ type: "textbox", id: "old", text: "Hi", zunElementType: "text", styles: {} }] as ElementRecord[];
  // A deep copy is needed here, because a shallow one would share nested objects such as `styles`
  // and hide a change to them.
  const before = structuredClone(stored);
  await new TextBox(canvas).addCopyText(stored);
  expect(stored).toEqual(before);
  // The copy has an id of 24 hexadecimal digits in place of the stored "old".
  expect(canvas.item(0)).toMatchObject({ text: "Hi", id: expect.stringMatching(/^[0-9a-f]{24}$/) });
  expect(canvas.getActiveObject()).toBeUndefined();
});

describe("a new picture", () => {
  const options = { src: drawing(40, 20), left: 3, top: 4, width: 40, height: 20, scaleX: 2, scaleY: 2, zunMineType: "image/png", zunName: "dot" };

  it("carries the document's fields, and is selected", async () => {
    // The source is still an SVG drawing: the sprite fields follow from the declared type alone,
    // and 30 is the frame time used when none is given.
    const picture = await add("image", { ...options, zunMineType: "image/gif" });
    expect(picture).toMatchObject({ type: "image", left: 3, scaleX: 2, zunElementType: "image", zunStyles: {}, zunFrameTime: 30, spriteSrc: null });
    await expect.poll(() => canvas.getActiveObject()).toBe(picture);
  });

  it("that is a clip stands at its start", async () => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    const clip = await add("image", { ...options, src: "/no-clip.mp4", zunMineType: "video/webm" });
    // The clip was declared as WebM but is recorded as MP4, whatever type the caller gave.
    expect(clip).toMatchObject({ videoSrc: "/no-clip.mp4", zunCurrentTime: 0.1, zunMineType: "video/mp4" });
    expect(clip.toObject()).toMatchObject({ src: "" });
  });

  it("that doesn't load leaves the page as it was and ends the loading state", async () => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    const states: boolean[] = [];
    canvas.on("zun:canvas_loading", ({ loading }) => states.push(loading));
    await new ElementManager(canvas).add("image", { ...options, src: "/gone.png" });
    // A failed load doesn't reject, since `add` returns before the load ends. The outcome
    // therefore has to be polled for, and shows as one start and one end of the loading state.
    await expect.poll(() => states).toEqual([true, false]);
    expect(canvas.getObjects()).toEqual([]);
  });

  it("needs a type", async () => {
    // A missing type is found before any loading begins, so this error does reach the caller.
    await expect(new ElementManager(canvas).add("image", { src: "x.png" })).rejects.toThrow("type");
  });
});

it.each([
  [1000, 400, 200, 0.375],
  [1000, 400, 100, 1],
  [200, 400, 200, 0.125],
])("on a page of %i, a shape of %i × %i comes in at scale %f", async (page, width, height, scale) => {
  canvas = await openBoard({ width: page, height: page });
  const shape = await add("shape", { src: drawing(width, height), width, height, zunMineType: "image/svg+xml" });
  expect(shape).toMatchObject({ type: "group", zunElementType: "shape", width, scaleX: scale, scaleY: scale });
  expect(canvas.getActiveObject()).toBeUndefined();
});

it("a saved group comes back as one element", async () => {
  const objects = [{ type: "rect", left: 0, top: 0, width: 50, height: 20, strokeWidth: 0 }, { type: "rect", left: 50, top: 20, width: 50, height: 20, strokeWidth: 0 }] as ElementRecord[];
  const group = (await add("group", { group: { width: 100, height: 40, left: 30, top: 30, objects } })) as Group;
  expect(group).toMatchObject({ left: 30, top: 30, width: 100, height: 40, zunElementType: "group" });
  // Positions are read in page coordinates: the members were saved at 0 and 50, and the group's
  // left of 30 makes them 30 and 80.
  expect(group.getObjects().map((member) => member.getXY().x)).toEqual([30, 80]);
});

describe("a thumbnail", () => {
  const page = { width: 1000, height: 500, objects: [{ type: "rect", left: 0, top: 0, width: 100, height: 100, fill: "#f00" } as ElementRecord] };

  async function look(url: string) {
    const image = new Image();
    image.src = url;
    await image.decode();
    const [surface, ctx] = canvasOf(image.width, image.height);
    ctx.drawImage(image, 0, 0);
    // The pixel read is 5 from the right edge and 5 from the top, far from the red square in the
    // left corner, so it shows the bare page.
    return { width: surface.width, empty: [...ctx.getImageData(surface.width - 5, 5, 1, 1).data] };
  }

  it("as PNG is 500 wide and transparent where the page is", async () => {
    expect(await look(await CanvasThumb.getThumb(page))).toEqual({ width: 500, empty: [0, 0, 0, 0] });
  });

  it("as JPEG is white there, and the page's data stays as it was", async () => {
    expect(await look(await CanvasThumb.getThumb(page, "jpeg"))).toEqual({ width: 1000, empty: [255, 255, 255, 255] });
    // The white is given to the loader only and must not be written into the caller's page.
    expect(page).not.toHaveProperty("background");
  });
});
