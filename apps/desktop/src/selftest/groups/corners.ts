/** Rounded corners: of rectangles, wherever they come from, and of nothing else. */
import type { model } from "@wenucraft/canvas-engine";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";
import { mouse, placeOf } from "../../page-driver/mouse";

const checks = [
  "a rectangle from the library can be rounded, over the same box it had",
  "and taken back to square it is square again, not four arcs of nothing",
  "a shape whose corners this cannot round does not offer it",
  "the toolbar's rectangle rounds too, and stops at half its shorter side",
  "dragging the corner handle rounds it live, does not move the shape, and records one step",
  "and the block leaves the page as it found it",
] as const;
type Run = FrameOf<typeof checks>;

export const corners: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await frame.scene(({ showTool, find }) => showTool("Shapes", () => find("wenu-shapes .shape")));
  },
  async run(frame: Run) {
    const { scene, check } = frame;
    const start = await scene(async ({ select, pageText }) => (await select(), pageText()));
    const seen = await scene(async ({ find, count, until, objects, set, select, add }) => {
      const slider = () => find<HTMLInputElement>("wenu-inspector .corner-radius");
      const fromLibrary = async (title: string) => {
        const before = count();
        find(`wenu-shapes [title="${title}"]`)!.click();
        await until(() => count() > before, 500);
        return objects().at(-1)!;
      };
      /** How much of a small square in each corner is filled: a quarter circle leaves some of it out. */
      const filled = (object: model.FabricObject) => {
        const drawn = object.toCanvasElement({ enableRetinaScaling: false });
        const side = 8;
        const ctx = drawn.getContext("2d")!;
        const share = (x: number, y: number) => ctx.getImageData(x, y, side, side).data.filter((value, i) => i % 4 === 3 && value > 127).length / side ** 2;
        const { width, height } = drawn;
        return Math.min(share(1, 1), share(width - side - 1, 1), share(1, height - side - 1), share(width - side - 1, height - side - 1));
      };
      const box = ({ left, top, width, height }: { left: number; top: number; width: number; height: number }) => [left, top, width, height].map(Math.round).join();

      const shape = await fromLibrary("Rounded rectangle");
      const offered = Number(slider()?.value);
      const before = box(shape.getBoundingRect());
      await set(".corner-radius", "24");
      const rounded = { kept: box(shape.getBoundingRect()) === before, filled: filled(shape) };
      await select();
      await select(shape);
      const readBack = slider()?.value;
      await set(".corner-radius", "0");
      const square = { shown: slider()?.value, filled: filled(shape) };

      const others: Record<string, boolean> = {};
      for (const title of ["Triangle", "Diamond"]) {
        await fromLibrary(title);
        others[title] = Boolean(slider());
      }
      await add("Add an ellipse");
      others["Ellipse"] = Boolean(slider());

      const rect = (await add("Add a rectangle")) as model.Rect;
      await set(".corner-radius", "30");
      const radii = [rect.rx, rect.ry].map((radius) => Math.round(radius * rect.scaleX));
      await set(".corner-radius", "99999");
      return { offered, rounded, readBack, square, others, radii, most: Number(slider()?.value), half: Math.round(Math.min(rect.getScaledWidth(), rect.getScaledHeight()) / 2) };
    });
    const { rounded, square, others } = seen;
    check("a rectangle from the library can be rounded, over the same box it had", seen.offered > 0 && rounded.kept && rounded.filled < 0.9 && seen.readBack === "24", JSON.stringify({ offered: seen.offered, rounded, readBack: seen.readBack }));
    check("and taken back to square it is square again, not four arcs of nothing", square.shown === "0" && square.filled > 0.95, JSON.stringify(square));
    check("a shape whose corners this cannot round does not offer it", Object.values(others).every((offers) => !offers), JSON.stringify(others));
    check("the toolbar's rectangle rounds too, and stops at half its shorter side", seen.radii.join() === "30,30" && seen.most === seen.half && seen.half > 0, JSON.stringify({ radii: seen.radii, most: seen.most, half: seen.half }));
    await pulled(frame);
    const left = await scene(async ({ undoTo, pageText, count }, page) => ({ steps: await undoTo(page, 40), same: pageText() === page, count: count() }), start);
    check("and the block leaves the page as it found it", left.same, `${left.count} object(s) after ${left.steps} step(s) back`);
  },
};

async function pulled(frame: Run): Promise<void> {
  const { scene, check } = frame;
  const { id, zoom, half, page } = await scene(async ({ add, idOf, canvas, select, pageText }) => {
    const rect = await add("Add a rectangle");
    await select();
    const page = pageText();
    await select(rect);
    return { id: idOf(rect), zoom: canvas().getZoom(), half: rect.getScaledWidth() / 2, page };
  });
  const read = () => scene(({ byId }, id) => {
    const rect = byId(id) as model.Rect;
    return { radius: Math.round(rect.rx * rect.scaleX), place: [rect.left, rect.top].map(Math.round).join() };
  }, id);
  const inCorner = (by: number) => placeOf(frame, id, by - half, by - half);
  const before = await read();
  let live = before;
  // While nothing is rounded, the dot keeps sixteen pixels from the corner.
  await mouse(frame, [await inCorner(16 / zoom), await inCorner(30), await inCorner(45)], "left", async () => void (live = await read()));
  const after = await read();
  const undone = await scene(async ({ undo, pageText }, page) => (await undo(), pageText() === page), page);
  check("dragging the corner handle rounds it live, does not move the shape, and records one step",
    before.radius === 0 && Math.abs(live.radius - 45) <= 1 && after.radius === live.radius && after.place === before.place && undone, JSON.stringify({ live, after, undone }));
}
