import { type Point, placeOf } from "../src/page-driver/mouse";
import { inPage } from "../src/page-driver/page-tools";
import type { RunningApp } from "./app";

/** A person's mouse on the board, for tests of an app that starts after they are written down. */
export function onBoard(run: () => RunningApp) {
  const page = () => inPage(run().window);

  async function drag(from: Point, by: Point, button: "left" | "right" = "left"): Promise<void> {
    const { mouse } = run().window.input;
    const to = { x: from.x + by.x, y: from.y + by.y };
    await mouse({ type: "move", ...from });
    await mouse({ type: "down", ...from, button });
    await mouse({ type: "move", ...to });
    await mouse({ type: "up", ...to, button });
  }

  return {
    /** Where an element's middle stands in the window. */
    middleOf: (id: string) => placeOf({ scene: page() }, id),
    drag,
    press: (at: Point, button?: "left" | "right") => drag(at, { x: 0, y: 0 }, button),
    chosen: () => page()(({ canvas, idOf }) => canvas().getActiveObjects().map(idOf)),
  };
}
