import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { drag } from "../canvas/test-board";
import { Canvas } from "./canvas";

const rect = (left: number, fill: string) => ({ type: "rect", left, top: 0, width: 100, height: 200, strokeWidth: 0, fill });
const page = { width: 400, height: 200, zoom: 1, background: "#ffffff", objects: [rect(0, "#ff0000"), rect(50, "#0000ff")] };

let engine: Canvas;

beforeEach(() => {
  document.body.innerHTML = '<canvas id="board"></canvas>';
  engine = new Canvas();
  engine.setConfig({ enableContextMenu: false });
});

afterEach(() => void vi.unstubAllGlobals());

const pixel = (x: number, y: number) => [...engine.canvas!.lowerCanvasEl.getContext("2d")!.getImageData(x, y, 1, 1).data.slice(0, 3)];

describe("a page", () => {
  it("is on the board at every zoom as soon as the zoom is set", async () => {
    await engine.draw("board", page);
    for (const zoom of [1.15, 1.3, 1.1, 0.9, 0.5]) {
      engine.setDimensions({ ...page, zoom });
      expect(pixel(20 * zoom, 100 * zoom)).toEqual([255, 0, 0]);
      expect(pixel(70 * zoom, 100 * zoom)).toEqual([0, 0, 255]);
      expect(pixel(300 * zoom, 100 * zoom)).toEqual([255, 255, 255]);
    }
    expect(engine.canvas!.lowerCanvasEl.width).toBe(200);
    expect(engine.canvas!.zun_canvas_width).toBe(400);
  });

  it.each([1.25, 1.5, 1.75])("ends where a pixel of the screen does, of which it has %f to its own", async (devicePixelRatio) => {
    vi.stubGlobal("devicePixelRatio", devicePixelRatio);
    engine.setConfig({ board: document.body });
    const { lowerCanvasEl: element } = await engine.draw("board", page);
    for (const zoom of [0.37, 0.61, 1.13, 9.7]) {
      engine.setDimensions({ ...page, zoom });
      const { width, height } = element.getBoundingClientRect();
      expect(width * devicePixelRatio).toBeCloseTo(element.width, 1);
      expect(height * devicePixelRatio).toBeCloseTo(element.height, 1);
    }
  });

  it.each([1.25, 1.75])("isn't drawn again with each scroll along its end, on a screen with %f pixels to one of its own", async (devicePixelRatio) => {
    vi.stubGlobal("devicePixelRatio", devicePixelRatio);
    document.body.innerHTML = '<div style="width: 600px; height: 600px; overflow: auto"><div style="width: max-content; padding: 24px"><canvas id="board"></canvas></div></div>';
    const board = document.body.firstElementChild!;
    engine.setConfig({ board: board as HTMLElement });
    const poster = { ...page, width: 1333, height: 1777 };
    await engine.draw("board", poster);
    const draw = vi.spyOn(engine, "setDimensions");
    for (const zoom of [1.92, 2.13, 2.9, 3.25]) {
      engine.setDimensions({ ...poster, zoom }, () => board.scrollTo(1e6, 1e6));
      draw.mockClear();
      for (const by of [-2, 2]) {
        board.scrollBy(by, by);
        engine.followSight();
      }
      expect(draw).not.toHaveBeenCalled();
    }
  });

  it("is drawn with the pixels of the screen to which its window comes", async () => {
    engine.setConfig({ board: document.body });
    const { lowerCanvasEl: element } = await engine.draw("board", page);
    for (const ratio of [2, 1]) {
      vi.stubGlobal("devicePixelRatio", ratio);
      engine.followSight();
      expect([element.width, element.getBoundingClientRect().width]).toEqual([400 * ratio, 400]);
    }
  });

  it("keeps its stacking order when an object is selected, unless the host asks otherwise", async () => {
    const canvas = await engine.draw("board", page);
    canvas.setActiveObject(canvas.item(0));
    canvas.renderAll();
    expect(pixel(70, 100)).toEqual([0, 0, 255]);
    await engine.update({ ...page, elements_selected_on_top: true });
    canvas.setActiveObject(canvas.item(0));
    canvas.renderAll();
    expect(pixel(70, 100)).toEqual([255, 0, 0]);
  });

  it("has one bleed guide at most, which survives an undo and is in no design", async () => {
    const canvas = await engine.draw("board", { ...page, bleed: true, bleedValue: 10 });
    const guides = () => canvas.getObjects().filter(({ id }) => id === "bleed-line-group");
    const stored = canvas.toObject();
    expect(stored.objects).toHaveLength(2);
    await engine.reloadCanvas(stored);
    expect(guides()).toHaveLength(1);
    await engine.update(page);
    expect(guides()).toHaveLength(0);
  });

  it("with bleed is still filled by a photo that was dragged along it", async () => {
    const photo = { type: "rect", left: -50, top: 0, width: 500, height: 200, strokeWidth: 0, hasControls: false };
    const canvas = await engine.draw("board", { ...page, bleed: true, bleedValue: 10, objects: [photo] });
    await drag(canvas, { x: 200, y: 100 }, { x: 230, y: 101 });
    expect(canvas.item(0)).toMatchObject({ left: -20, top: 0 });
  });

  it("is put back without the background picture that it was opened with", async () => {
    const backgroundImage = { type: "image", src: document.createElement("canvas").toDataURL() };
    const canvas = await engine.draw("board", { ...page, backgroundImage });
    canvas.deleteBackground("image");
    await engine.reloadCanvas(canvas.toObject());
    expect(canvas.backgroundImage).toBeUndefined();
  });

  it("can be drawn after a drawing that failed", async () => {
    await expect(engine.draw("board", { ...page, objects: undefined as never })).rejects.toThrow();
    await engine.draw("board", page);
    expect(pixel(20, 100)).toEqual([255, 0, 0]);
  });
});
