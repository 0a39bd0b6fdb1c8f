import { afterAll, afterEach, beforeAll, expect, it, vi } from "vitest";
import { filterAsShown } from "../lib/filter-backend/as-shown";
import { surfaceWith, watchSurfaces } from "../lib/testing";
import type { Canvas, ElementRecord, IText } from "../model";
import { Canvas as Engine } from "../page/canvas";

const clip = new URL("../loading/fixtures/red-then-green.mp4", import.meta.url).href;
const colours = surfaceWith(40, 40, "#dd8800", 0, 0, 30, 30).toDataURL();
/** So large that the board draws it from small copies. */
const photo = surfaceWith(2800, 2000, "#0088dd", 0, 0, 2000, 2000).toDataURL("image/jpeg");
beforeAll(() => filterAsShown(true));
afterAll(() => filterAsShown(false));
afterEach(() => void vi.restoreAllMocks());

const shape = (more: object = {}): ElementRecord => ({ type: "rect", left: 30, top: 20, width: 120, height: 80, fill: "#336699", strokeWidth: 0, zunElementType: "shape", ...more });
const text = (type: string, more: object = {}) => shape({ type, text: "Dear friends", fontSize: 30, width: 240, zunElementType: "text", ...more });
const picture = (more: object = {}) => shape({ type: "image", src: photo, width: 2800, height: 2000, scaleX: 0.08, scaleY: 0.08, filters: [], zunElementType: "image", ...more });
const brighter = [{ type: "Brightness", brightness: 0.2 }];
const path = { type: "path", path: [["M", 0, 60], ["Q", 120, -40, 240, 60]] };
const shadow = { color: "#000000", blur: 6, offsetX: 5, offsetY: 5 };
const layers = { strokeLayers: [{ color: "#ff0000", width: 9 }], shadowLayers: [{ color: "#000000", x: 9, y: 9, blur: 6 }] };
const outline = { strokeChecked: true, strokeColor: "#ff0000", strokeValue: 200 };

async function open(objects: ElementRecord[], more: object = {}): Promise<Canvas> {
  document.body.innerHTML = '<canvas id="board"></canvas>';
  const engine = new Engine();
  engine.setConfig({ enableContextMenu: false, isForEditing: true });
  return engine.draw("board", { width: 400, height: 260, zoom: 1, objects: structuredClone(objects), ...more });
}
const pixels = (canvas: Canvas) => canvas.getContext().getImageData(0, 0, 400, 260).data;
const expectAgain = (canvas: Canvas, before: Uint8ClampedArray) => vi.waitFor(() => expect(pixels(canvas).every((value, i) => value === before[i])).toBe(true));

it.each<[string, ElementRecord, object?]>([
  ["a text", text("textbox")],
  ["a text with several outlines and shadows", text("textbox", { zunStyles: layers })],
  ["a bent text", text("curvedText", { radius: 70, spacing: 12 })],
  ["a text on a line", text("textPath", { path })],
  ["a shape with a shadow", shape({ shadow })],
  ["a drawing with an outline", shape({ type: "group", objects: [shape({ left: -60, top: -40 })], zunStyles: { ...outline, strokeValue: 10 } })],
  ["a group", { type: "group", left: 30, top: 20, width: 240, height: 80, objects: [shape({ left: -120, top: -40, shadow }), text("textbox", { left: -120, top: -40 })] }],
  ["a large photo", picture()],
  ["an adjusted photo", picture({ filters: brighter })],
  ["a photo with outlines", picture({ zunStyles: { ...outline, strokeLayers: [{ color: "#00ff00", width: 500 }] } })],
  ["a masked photo", picture({ clipPath: { type: "circle", radius: 50, left: 50, top: 30, strokeWidth: 0, absolutePositioned: true } })],
  ["an adjusted clip", picture({ src: "", zunMineType: "video/mp4", videoSrc: clip, width: 32, height: 32, scaleX: 4, scaleY: 4, filters: brighter })],
  ["a repeated picture", picture({ type: "imagePattern", src: colours, width: 40, height: 40, scaleX: 1, scaleY: 1, zunStyles: { ...outline, strokeValue: 6 } })],
  ["a repeated text", text("textboxPattern", { width: 60 })],
  ["a background picture", shape({ opacity: 0.5 }), { backgroundImage: picture({ filters: brighter, clipPath: { type: "circle", radius: 900, left: -900, top: -900 } }) }],
])("%s is there again after graphics drivers have restarted", async (_, record, more) => {
  const restart = watchSurfaces();
  const canvas = await open([record], more);
  const before = pixels(canvas);
  expect(before.some((value) => value > 0)).toBe(true);
  for (let times = 0; times < 2; times += 1) {
    restart();
    await expectAgain(canvas, before);
  }
});

it("while a text is open, all that stands still is there again, too, and nothing is drawn before it can be seen", async () => {
  const restart = watchSurfaces();
  const canvas = await open([...Array.from({ length: 6 }, (_, index) => shape({ left: 50 * index, fill: `hsl(${40 * index} 60% 50%)` })), text("textbox", { top: 150 })]);
  const edited = canvas.item(6) as IText;
  canvas.setActiveObject(edited);
  edited.enterEditing();
  canvas.renderAll();
  const before = pixels(canvas);
  const draw = vi.spyOn(canvas.item(0), "render");
  restart(() => {
    canvas.renderAll();
    canvas.item(0).dirty = true;
    expect(canvas.isTargetTransparent(canvas.item(0), 40, 40)).toBe(false);
    expect(draw).not.toHaveBeenCalled();
  });
  await expectAgain(canvas, before);
  expect(edited.isEditing).toBe(true);
});
