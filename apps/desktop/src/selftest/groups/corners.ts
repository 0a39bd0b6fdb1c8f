/** Rounded corners: of rectangles, wherever they come from, and of nothing else. */
import type { model } from "@wenucraft/canvas-engine";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "a rectangle from the library can be rounded, over the same box it had",
  "and taken back to square it is square again, not four arcs of nothing",
  "a shape whose corners this cannot round does not offer it",
  "the toolbar's rectangle rounds too, and stops at half its shorter side",
] as const;
type Run = FrameOf<typeof checks>;

export const corners: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await frame.scene(({ pressTool, find }) => pressTool("Shapes", () => find("wenu-shapes .shape")));
  },
  async run({ scene, check }: Run) {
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
  },
};
