import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from "vitest";
import { Canvas2dFilterBackend, FabricImage, filters, getFilterBackend, reviveObject, setFilterBackend, WebGLFilterBackend } from "../../model";
import { registerHooks } from "../../page/install";
import { ImageStroke } from "../image-stroke/image-stroke";
import { colorAt, pageOf, surfaceWith } from "../testing";
import { filterAsShown } from "./as-shown";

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

it("a photo that is blurred without the graphics unit stays opaque to its last corner", () => {
  const usual = getFilterBackend();
  setFilterBackend(new Canvas2dFilterBackend());
  const { _element: blurred } = new FabricImage(surfaceWith(100, 100, "#ff0000"), { filters: [new filters.Blur({ blur: 0.5 })] });
  setFilterBackend(usual);
  expect(colorAt(blurred, 99, 99)).toEqual([255, 0, 0, 255]);
});

it("pictures are adjusted though the graphics unit was lost, also where the browser gives no other one", () => {
  const isAdjusted = () => colorAt(new FabricImage(surfaceWith(4000, 4, "#ff0000"), { filters: [new filters.Invert()] })._element, 10, 2)[1] === 255;
  (getFilterBackend() as WebGLFilterBackend).gl.getExtension("WEBGL_lose_context")!.loseContext();
  const { getContext } = HTMLCanvasElement.prototype;
  const refuse = vi.spyOn(HTMLCanvasElement.prototype, "getContext").mockImplementation(function (this: HTMLCanvasElement, kind: string) {
    return kind === "2d" ? getContext.call(this, kind) : null;
  } as typeof getContext);
  expect(isAdjusted()).toBe(true);
  refuse.mockRestore();
  expect(isAdjusted()).toBe(true);
});

it("a picture is adjusted though the graphics unit is lost while it draws", () => {
  const { applyTo } = filters.Invert.prototype;
  const draw = vi.spyOn(filters.Invert.prototype, "applyTo").mockImplementationOnce(function (this: filters.Invert, state) {
    applyTo.call(this, state);
    if ("context" in state) state.context.getExtension("WEBGL_lose_context")!.loseContext();
  });
  const picture = new FabricImage(surfaceWith(300, 200, "#ff0000"), { filters: [new filters.Invert()] });
  draw.mockRestore();
  expect(colorAt(picture._element, 290, 190)).toEqual([0, 255, 255, 255]);
});

/** Green on the left, blue on the right. */
function halves(width: number, height: number): HTMLCanvasElement {
  const surface = surfaceWith(width, height, "#00ff00");
  const ctx = surface.getContext("2d")!;
  ctx.fillStyle = "#0000ff";
  ctx.fillRect(width / 2, 0, width / 2, height);
  return surface;
}

describe("a blended picture", () => {
  const usual = getFilterBackend();
  afterEach(() => setFilterBackend(usual));

  it.each([
    ["multiply", 1, 0],
    ["mask", 1, 0],
    ["multiply", 0.5, 10],
    ["multiply", 0.25, 60],
    ["multiply", 2, -15],
  ] as const)("lies at the same place with and without the graphics unit: %s at size %d, moved by %d", (mode, scale, move) => {
    const blended = new FabricImage(halves(40, 20), { scaleX: scale, scaleY: scale, left: move, top: move / 2 });
    const drawn = [usual, new Canvas2dFilterBackend()].map((backend) => {
      setFilterBackend(backend);
      const picture = new FabricImage(surfaceWith(100, 60, "#ffffff"), { filters: [new filters.BlendImage({ image: blended, mode })] });
      return [2, 30, 48, 53, 70, 97].map((x) => colorAt(picture._element, x, 30));
    });
    expect(drawn[1]).toEqual(drawn[0]);
  });
});

describe("on a screen", () => {
  beforeAll(() => filterAsShown(true));
  afterAll(() => filterAsShown(false));

  const loaded = async (filter: FabricImage["filters"][number], more: object = {}) => {
    const element = new Image();
    element.src = halves(2000, 1000).toDataURL();
    await element.decode();
    return new FabricImage(element, { left: 0, top: 0, strokeWidth: 0, scaleX: 0.1, scaleY: 0.1, filters: [filter], ...more });
  };

  it("a picture is filtered as large as it is drawn, and larger once it is", async () => {
    const picture = await loaded(new filters.Invert(), { cropX: 500, width: 1000 });
    const page = pageOf(100, 100, picture);
    expect([colorAt(page, 10, 50), colorAt(page, 90, 50)]).toEqual([[255, 0, 255, 255], [255, 255, 0, 255]]);
    expect(picture._element.width).toBe(500);
    picture.scale(0.4);
    page.renderAll();
    expect(picture._element.width).toBe(1000);
    picture.filters = [];
    picture.applyFilters();
    page.renderAll();
    expect(colorAt(page, 10, 50)).toEqual([0, 255, 0, 255]);
  });

  it("a picture that is beyond the board's edge gives its copy back when others need theirs", async () => {
    const pictures = await Promise.all([0, 300].map((left) => loaded(new filters.Invert(), { left })));
    const board = pageOf(100, 100, ...pictures);
    board.isForEditing = true;
    const areFiltered = () => {
      board.renderAll();
      return pictures.map(({ _element, _originalElement }) => _element !== _originalElement);
    };
    expect(areFiltered()).toEqual([true, false]);
    board.setViewportTransform([1, 0, 0, 1, -300, 0]);
    expect(areFiltered()).toEqual([false, true]);
  });

  it("an outline keeps its share of the picture, and a mosaic its stones", async () => {
    const outlined = await loaded(new ImageStroke({ stroke: "#ff0000", strokeWidth: 200 }));
    const page = pageOf(200, 100, outlined);
    expect([colorAt(page, 10, 50), colorAt(page, 30, 50)]).toEqual([[255, 0, 0, 255], [0, 255, 0, 255]]);
    expect(outlined.filters[0]).toMatchObject({ strokeWidth: 200 });
    const mosaic = await loaded(new filters.Pixelate({ blocksize: 100 }));
    pageOf(200, 100, mosaic);
    expect(mosaic._element.width).toBe(2000);
  });

  const drawing = async (side: number, scale: number, path = "M0 0h5v10h-5z", filter: FabricImage["filters"][number] = new filters.Invert()) => {
    const element = new Image();
    element.src = `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${side}" height="${side}" viewBox="0 0 10 10"><path d="${path}"/></svg>`)}`;
    await element.decode();
    return new FabricImage(element, { left: 0, top: 0, strokeWidth: 0, scaleX: scale, scaleY: scale, filters: [filter] });
  };

  it("a small drawing that is shown large is as sharp as without its filter", async () => {
    const page = pageOf(400, 400, await drawing(10, 40));
    expect([colorAt(page, 197, 200), colorAt(page, 202, 200)]).toEqual([[255, 255, 255, 255], [0, 0, 0, 0]]);
  });

  it("one that is shown smaller than it is keeps all its pixels, as small photos do", async () => {
    const picture = await drawing(512, 0.1);
    pageOf(400, 400, picture);
    expect(picture._element.width).toBe(512);
  });

  it("an enlarged icon has its outline soon, and closed around its smallest parts", async () => {
    const picture = await drawing(10, 200, "M4.5 4.5h1v1h-1z", new ImageStroke({ stroke: "#ff0000", strokeWidth: 5 }));
    const page = pageOf(2000, 2000, picture);
    expect([500, 600, 700, 800, 900].map((x) => colorAt(page, x, 1000))).toEqual(Array(5).fill([255, 0, 0, 255]));
    expect(picture._element.width).toBe(1024);
  });

  it("what was filtered before is not filtered again", async () => {
    const filter = vi.spyOn(filters.Sepia.prototype, "applyTo");
    for (let undo = 0; undo < 3; undo += 1) pageOf(200, 100, await loaded(new filters.Sepia()));
    expect(filter).toHaveBeenCalledOnce();
  });
});
