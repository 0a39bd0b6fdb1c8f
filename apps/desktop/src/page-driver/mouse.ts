/** The real mouse, over the board. */
import type { ShellWindow } from "@wenucraft/desktop-shell";
import type { InPage } from "./page-tools";

/** The window, and how to run a function in it. */
interface Driven {
  win: ShellWindow;
  scene: InPage;
}

export interface Point {
  x: number;
  y: number;
}

/** Where a point of the page lies in the window: so far from an element's middle, in page units. */
export const placeOf = ({ scene }: Pick<Driven, "scene">, id: string, dx = 0, dy = 0): Promise<Point> => scene(({ canvas, byId, atRest }, id, dx, dy) => atRest(() => {
  const { left, top } = canvas().upperCanvasEl.getBoundingClientRect();
  const { x, y } = byId(id)!.getCenterPoint();
  const [zoom, , , , panX, panY] = canvas().viewportTransform;
  return { x: left + (x + dx) * zoom + panX, y: top + (y + dy) * zoom + panY };
}), id, dx, dy);

/** Presses at a point, goes past the others and lets go at the last. */
export async function mouse({ win, scene }: Driven, [at, ...others]: Point[], button: "left" | "right" = "left", whileHeld?: () => Promise<void>): Promise<void> {
  await win.input.mouse({ type: "move", ...at! });
  await win.input.mouse({ type: "down", ...at!, button, clickCount: 1 });
  for (const point of others) await win.input.mouse({ type: "move", ...point, button });
  await whileHeld?.();
  await win.input.mouse({ type: "up", ...(others.at(-1) ?? at!), button, clickCount: 1 });
  await scene(({ wait }) => wait(200));
}
