import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { drawAlone } from "../../canvas/draw-alone";
import { type ElementRecord, type FabricObject, reviveObject, type StaticCanvas } from "../../model";
import { registerHooks } from "../../page/install";
import { canvasOf } from "../../util/surface";
import { colorAt, difference, pageOf } from "../testing";

let src: string;
/** As far, from the left, the photo has stripes so fine that they are grey from afar. */
const FINE = 880;
beforeAll(async () => {
  registerHooks();
  const [surface, ctx] = canvasOf(2800, 2000);
  ctx.fillStyle = "#ffffff";
  ctx.fillRect(0, 0, FINE, 2000);
  for (let x = 0; x < 2800; x += x < FINE ? 16 : 100) {
    ctx.fillStyle = x < FINE ? "#000000" : `hsl(${x / 8} 60% 50%)`;
    ctx.fillRect(x, 0, x < FINE ? 8 : 100, 2000);
  }
  src = URL.createObjectURL(await new Promise<Blob>((done) => surface.toBlob((blob) => done(blob!), "image/jpeg")));
});
afterAll(() => URL.revokeObjectURL(src));

const photo = (scale: number, more: object = {}): ElementRecord => ({ type: "image", src, left: 20, top: 20, width: 2800, height: 2000, scaleX: scale, scaleY: scale, strokeWidth: 0, ...more });
const crop = (more: object = {}) => photo(0.1, { cropX: 900, cropY: 300, width: 1500, height: 1100, ...more });
const mask = { type: "circle", radius: 500, left: -500, top: -500, strokeWidth: 0 };

async function drawn(record: ElementRecord, isForEditing = true) {
  const object = (await reviveObject(structuredClone(record))) as FabricObject;
  const page = pageOf(600, 420);
  page.isForEditing = isForEditing;
  page.add(object);
  page.renderAll();
  return { object, page };
}

/** How often that draws from a photo itself. */
async function unpacked(action: () => unknown): Promise<number> {
  const draw = vi.spyOn(CanvasRenderingContext2D.prototype, "drawImage");
  await action();
  const sources = draw.mock.calls.map(([source]) => source);
  draw.mockRestore();
  return sources.filter((source) => source instanceof HTMLImageElement).length;
}

it("a photo is unpacked once, and again when it is drawn larger than any copy, however often it is made anew", async () => {
  let page!: StaticCanvas;
  const showAt = (...zooms: number[]) => {
    for (const zoom of zooms) {
      page.setZoom(zoom);
      page.renderAll();
    }
  };
  expect(await unpacked(async () => ({ page } = await drawn(photo(0.05))))).toBe(1);
  expect(await unpacked(() => showAt(2, 4, 1))).toBe(0);
  expect(await unpacked(() => drawn(photo(0.2)))).toBe(0);
  expect(await unpacked(() => showAt(9, 1, 9))).toBe(1);
  expect(await unpacked(() => drawn(photo(0.45)))).toBe(0);
});

it("fine stripes don't turn to grain", async () => {
  const { page } = await drawn(photo(0.05));
  const greys = Array.from({ length: 30 }, (_, x) => colorAt(page, 25 + x, 60)[0]);
  expect(Math.max(...greys) - Math.min(...greys)).toBeLessThan(20);
});

it.each<[string, () => ElementRecord]>([
  ["cropped", () => crop()],
  ["large", () => crop({ scaleX: 0.4, scaleY: 0.4 })],
  ["turned and see-through", () => crop({ left: 120, angle: 30, opacity: 0.5 })],
  ["outlined", () => crop({ zunStyles: { strokeChecked: true, strokeValue: 200, strokeColor: "#ff0000" } })],
  ["masked", () => crop({ clipPath: mask })],
  ["masked, in a group", () => ({ type: "group", left: 20, top: 20, width: 300, height: 220, objects: [crop({ left: -150, top: -110, clipPath: mask })] })],
])("a photo looks as if drawn from all of its pixels, and is saved from them: %s", async (_, record) => {
  const [board, plain] = [await drawn(record()), await drawn(record(), false)];
  expect(difference(board.page.getElement(), plain.page.getElement())).toBeLessThan(0.01);
  expect(await unpacked(() => drawAlone([board.object], { left: 0, top: 0, width: 300, height: 220 }, 1))).toBe(1);
});
