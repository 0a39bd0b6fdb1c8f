import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { drawAlone } from "../../canvas/draw-alone";
import { type ElementRecord, type FabricObject, reviveObject } from "../../model";
import { registerHooks } from "../../page/install";
import { canvasOf } from "../../util/surface";
import { difference, pageOf } from "../testing";

let src: string;
beforeAll(async () => {
  registerHooks();
  const [surface, ctx] = canvasOf(2800, 2000);
  // Fine stripes turn to grain in a picture that is shrunk carelessly.
  for (let x = 0; x < 2800; x += x < 900 ? 16 : 100) {
    ctx.fillStyle = `hsl(${x / 8} 60% 50%)`;
    ctx.fillRect(x, 0, x < 900 ? 8 : 100, 2000);
  }
  src = URL.createObjectURL(await new Promise<Blob>((done) => surface.toBlob((blob) => done(blob!), "image/jpeg")));
});
afterAll(() => URL.revokeObjectURL(src));

const photo = (scale: number, more: object = {}): ElementRecord => ({ type: "image", src, left: 20, top: 20, width: 2800, height: 2000, scaleX: scale, scaleY: scale, strokeWidth: 0, ...more });
const crop = (more: object = {}) => photo(0.1, { cropX: 600, cropY: 300, width: 1500, height: 1100, ...more });
const mask = { type: "circle", radius: 500, left: -500, top: -500, strokeWidth: 0 };

async function drawn(record: ElementRecord, isForEditing = true) {
  const object = (await reviveObject(structuredClone(record))) as FabricObject;
  const page = pageOf(600, 420);
  page.isForEditing = isForEditing;
  page.add(object);
  page.renderAll();
  return { object, page };
}

it("a photo is unpacked once, however its page is zoomed and however often it is made anew", async () => {
  const draw = vi.spyOn(CanvasRenderingContext2D.prototype, "drawImage");
  const { page } = await drawn(photo(0.05));
  for (const zoom of [2, 4, 1]) {
    page.setZoom(zoom);
    page.renderAll();
  }
  await drawn(photo(0.2));
  const wholePhotos = () => draw.mock.calls.filter(([source]) => source instanceof HTMLImageElement).length;
  expect(wholePhotos()).toBe(1);
  page.setZoom(15);
  page.renderAll();
  // No copy is as sharp.
  expect(wholePhotos()).toBe(2);
  draw.mockRestore();
});

it.each<[string, () => ElementRecord]>([
  ["small", () => photo(0.05)],
  ["cropped", () => crop()],
  ["turned and see-through", () => crop({ left: 120, angle: 30, opacity: 0.5 })],
  ["outlined", () => crop({ zunStyles: { strokeChecked: true, strokeValue: 200, strokeColor: "#ff0000" } })],
  ["masked", () => crop({ clipPath: mask })],
  ["masked, in a group", () => ({ type: "group", left: 20, top: 20, width: 300, height: 220, objects: [crop({ left: -150, top: -110, clipPath: mask })] })],
])("a photo looks as if drawn from all of its pixels, and is saved from them: %s", async (_, record) => {
  const [board, plain] = [await drawn(record()), await drawn(record(), false)];
  expect(difference(board.page.getElement(), plain.page.getElement())).toBeLessThan(0.01);
  const [saved, expected] = [board, plain].map(({ object }) => drawAlone([object], { left: 0, top: 0, width: 300, height: 220 }, 1).toDataURL());
  expect(saved).toBe(expected);
});
