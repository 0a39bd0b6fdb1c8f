import { afterEach, describe, expect, test, vi } from "vitest";
import { openDesign, shape } from "../../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

const picture = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100"><rect width="100" height="100" fill="red"/></svg>')}`;

describe("the page behind the elements", () => {
  let open: Open;
  afterEach(() => open.close());

  test("a picture covers the page or fits on it; each change is a step and goes with the page", async () => {
    open = await openDesign([{}]);
    const { bridge } = open;
    bridge.setBackgroundColor("#ffffff");
    expect(await bridge.setBackgroundImage(picture)).toBe(true);
    expect(open.canvas.backgroundImage).toMatchObject({ scaleX: 4, left: 0, top: -50 });
    await bridge.setBackgroundImage(picture, "fit");
    expect(bridge.serialisePage()).toMatchObject({ background: "#ffffff", backgroundImage: { scaleX: 3, left: 50, top: 0 } });
    expect(await bridge.setBackgroundImage("data:image/png,broken")).toBe(false);
    bridge.removeBackgroundImage();
    expect(bridge.background()).toEqual({ color: "#ffffff", image: null });
    await bridge.undo();
    expect(bridge.background()).toEqual({ color: "#ffffff", image: picture });
    for (let step = 0; step < 3; step += 1) await bridge.undo();
    expect([bridge.background(), bridge.canUndo()]).toEqual([{ color: null, image: null }, false]);
  });

  test("a design's guides are there when it is opened", async () => {
    open = await openDesign([{}]);
    const { bridge, canvas } = open;
    bridge.detach();
    bridge.setGuides({ v: [100] });
    bridge.attach(canvas, open.engine);
    await vi.waitFor(() => expect([...canvas.getContext().getImageData(100, 2, 1, 1).data]).toEqual([0, 179, 255, 255]));
  });

  test("a dragged element catches on a guide; an unsteady click moves nothing", async () => {
    open = await openDesign([{ elements: [shape("a")] }]);
    const { bridge, canvas } = open;
    bridge.setGuides({ v: [100] });
    const { left, top } = canvas.upperCanvasEl.getBoundingClientRect();
    const mouse = (type: string, x: number, target: EventTarget = document) =>
      target.dispatchEvent(new MouseEvent(type, { bubbles: true, clientX: left + x, clientY: top + 40 }));
    const drag = (by: number) => {
      mouse("mousedown", 40, canvas.upperCanvasEl);
      mouse("mousemove", 40 + by);
      mouse("mouseup", 40 + by);
      return open.object("a").left;
    };
    expect([drag(2), bridge.canUndo()]).toEqual([20, false]);
    // Its right side comes to 102.
    expect(drag(42)).toBe(60);
    expect(bridge.canUndo()).toBe(true);
    // What covers the page isn't pulled off its edge.
    open.object("a").set({ left: -50, top: 0, width: 500, height: 300 }).setCoords();
    canvas.discardActiveObject();
    bridge.setGuides({ v: [], h: [153] });
    drag(20);
    expect(open.object("a")).toMatchObject({ left: -30, top: 0 });
  });
});
