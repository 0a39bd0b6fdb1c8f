import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../editing/editing";
import { readTextPath } from "../operations/text/shaping/text-paths";
import { type HandleSet, waveOf } from "./handle-set";

type Context = CanvasRenderingContext2D;

const ACCENT = "#69b814";
const RIM = "#ffffff";
const LINE = 1.5;
const DOT = 5;

/** Dots at `places`, and the form that they stand for as a dashed line. The context counts in page units. */
export function drawHandles(ctx: Context, object: PageObject, { kind, handles }: HandleSet, places: model.Point[], zoom: number): void {
  ctx.strokeStyle = ACCENT;
  ctx.lineWidth = LINE / zoom;
  ctx.setLineDash([5 / zoom, 4 / zoom]);
  ctx.beginPath();
  ctx.save();
  ctx.transform(...object.calcTransformMatrix());
  const toOwn = model.util.invertTransform(object.calcTransformMatrix());
  // A line runs where its letters do, also when a dot of it is shown elsewhere; an arc is no more than a hint, which leads to its dot.
  const shown = kind === "arch" ? places : handles.map((handle) => new model.Point(handle));
  trace(ctx, object, kind, shown.map((place) => place.transform(toOwn)));
  // The line keeps its width whatever the element's scale.
  ctx.restore();
  ctx.stroke();

  ctx.setLineDash([]);
  ctx.fillStyle = ACCENT;
  ctx.strokeStyle = RIM;
  for (const { x, y } of places) {
    ctx.beginPath();
    ctx.arc(x, y, DOT / zoom, 0, 2 * Math.PI);
    ctx.fill();
    ctx.stroke();
  }
}

function trace(ctx: Context, object: PageObject, kind: HandleSet["kind"], places: model.Point[]): void {
  const [first, second, third] = places as [model.Point, model.Point, model.Point];
  if (kind === "circle") {
    ctx.arc(0, 0, Math.hypot(first.x, first.y), 0, 2 * Math.PI);
  } else if (kind === "arch") {
    ctx.moveTo(-object.width / 2, 0);
    ctx.quadraticCurveTo(0, 2 * first.y, object.width / 2, 0);
  } else if (kind === "wave") {
    const { half, depth } = waveOf(object, readTextPath(object)!);
    ctx.moveTo(-half, 0);
    ctx.bezierCurveTo(-half / 2, -2 * depth, half / 2, 2 * depth, half, 0);
  } else if (kind === "custom") {
    ctx.moveTo(first.x, first.y);
    ctx.quadraticCurveTo(2 * second.x - (first.x + third.x) / 2, 2 * second.y - (first.y + third.y) / 2, third.x, third.y);
  }
}
