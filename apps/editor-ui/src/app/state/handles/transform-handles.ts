import { model } from "@wenucraft/canvas-engine";
import type { Editing, PageEvents } from "../editing/editing";
import { corners, type Rounding, roundingOf, setRounding } from "../operations/look/corners";
import { curves } from "../operations/text/shaping/curves";
import { textPaths } from "../operations/text/shaping/text-paths";
import { drawHandles } from "./draw-handles";
import { type HandleSet, handlesOf, type TransformHandle } from "./handle-set";
import { type Reach, reachFor, type Sight } from "./in-sight";
import { type HandlePatch, pulledTo } from "./pull";

/** How far from a dot it can be taken hold of, and how far a press has to travel before it pulls, in pixels. */
const GRAB = 10;
const THRESHOLD = 3;
/** Between the board's edge and a dot that is shown there. */
const EDGE = 12;

type PagePoint = { x: number; y: number };

interface Drag {
  id: string;
  reach: Reach;
  pressedAt: model.Point;
  /** From the pointer to the dot's middle. */
  aside: model.Point;
  patch: HandlePatch | null;
}

/** Dots on the board that pull corners, arcs and lines into shape. */
export const transformHandles = (editing: Editing) => {
  const { setCornerRadius } = corners(editing);
  const { setCurve } = curves(editing);
  const { setTextPathShape } = textPaths(editing);
  let sight: Sight | null = null;
  let dragging: Drag | null = null;

  const zoom = () => editing.canvas()?.getZoom() || 1;

  function handles(): HandleSet | null {
    const object = editing.active();
    return object && handlesOf(object, zoom());
  }

  function apply(id: string, patch: HandlePatch, commit: boolean): void {
    if (id === "radius") setCornerRadius(patch.radius ?? 0, commit);
    else if (id === "curve") setCurve(patch, commit);
    else setTextPathShape(patch, commit);
  }

  function dragTransformHandle(id: string, point: PagePoint, commit = false): HandlePatch | null {
    const object = editing.active();
    const patch = object && pulledTo(object, id, new model.Point(point));
    if (patch) apply(id, patch, commit);
    return patch;
  }

  function endTransformDrag(id: string, patch: HandlePatch | null): void {
    if (patch) apply(id, patch, true);
  }

  const reachOf = (handle: TransformHandle, { centre }: HandleSet): Reach =>
    dragging?.id === handle.id ? dragging.reach : reachFor(new model.Point(handle), centre, sight);

  /** Where the dots are seen, and after that where they belong. */
  function findHandle(point: PagePoint): { handle: TransformHandle; reach: Reach; shown: model.Point } | null {
    const set = handles();
    if (!set) return null;
    const near = (place: model.Point) => place.distanceFrom(new model.Point(point)) <= GRAB / zoom();
    const places = set.handles.map((handle) => ({ handle, reach: reachOf(handle, set) }));
    const seen = places.map((place) => ({ ...place, shown: place.reach.toShown(new model.Point(place.handle)) }));
    const meant = places.map(({ handle }) => ({ handle, reach: reachFor(new model.Point(handle), set.centre, null), shown: new model.Point(handle) }));
    return [...seen, ...meant].find(({ shown }) => near(shown)) ?? null;
  }

  const gesture = {
    /** Answers whether there was a dot to take hold of. */
    takeHandle(point: PagePoint): boolean {
      const found = findHandle(point);
      const pressedAt = new model.Point(point);
      dragging = found && { id: found.handle.id, reach: found.reach, pressedAt, aside: found.shown.subtract(pressedAt), patch: null };
      return found !== null;
    },

    pullHandle(point: PagePoint): void {
      if (!dragging) return;
      const at = new model.Point(point);
      if (!dragging.patch && at.distanceFrom(dragging.pressedAt) < THRESHOLD / zoom()) return;
      dragging.patch = dragTransformHandle(dragging.id, dragging.reach.toTrue(at.add(dragging.aside)));
    },

    /** Answers whether that was a mere click on the dot. */
    letGoOfHandle(): boolean {
      if (!dragging) return false;
      const { id, patch } = dragging;
      dragging = null;
      endTransformDrag(id, patch);
      // The dot may be seen elsewhere now.
      editing.canvas()?.requestRenderAll();
      return !patch;
    },

    /** The dot goes on with the mouse no longer. Answers whether it was pulled: that is to be given up then. */
    dropHandle(): boolean {
      const isPulled = Boolean(dragging?.patch);
      dragging = null;
      return isPulled;
    },
  };

  // Real presses on a dot never reach the canvas, which would choose what lies beneath. These are fired on it by code.
  const pointOf = (event: object) => ("scenePoint" in event ? null : ((event as { absolutePointer?: PagePoint; pointer?: PagePoint }).absolutePointer ?? (event as { pointer?: PagePoint }).pointer ?? null));
  const onFired = (name: "mouse:down" | "mouse:move", work: (point: PagePoint) => unknown) =>
    editing.on(name, (event: PageEvents[typeof name]) => {
      const point = pointOf(event);
      if (point) work(point);
    });
  onFired("mouse:down", gesture.takeHandle);
  onFired("mouse:move", gesture.pullHandle);
  editing.on("mouse:up", gesture.letGoOfHandle);

  // Side handles stretch an element, but not its corners.
  let rounding: Rounding | null = null;
  editing.on("before:transform", ({ transform: { target } }) => (rounding = roundingOf(target)));
  editing.on("object:scaling", ({ target, transform: { corner } }) => {
    if (!rounding || !/^m[lrtb]$/.test(corner)) return;
    setRounding(target, rounding);
    editing.bringAlong([target]);
  });

  return {
    ...gesture,
    transformHandles: handles,
    dragTransformHandle,
    endTransformDrag,
    handleAt: (point: PagePoint): string | null => findHandle(point)?.handle.id ?? null,
    handleHint: (point: PagePoint): string | null => findHandle(point)?.handle.hint ?? null,

    /** The context is that of the canvas's corner; `inSight` is the board in page units. */
    drawTransformHandles(ctx: CanvasRenderingContext2D, inSight: Sight | null = null): void {
      const [canvas, object, set] = [editing.canvas(), editing.active(), handles()];
      const edge = EDGE / zoom();
      sight = inSight && { left: inSight.left + edge, top: inSight.top + edge, right: inSight.right - edge, bottom: inSight.bottom - edge };
      if (!canvas || !object || !set) return;
      const places = set.handles.map((handle) => reachOf(handle, set).toShown(new model.Point(handle)));
      ctx.save();
      ctx.transform(...canvas.viewportTransform);
      drawHandles(ctx, object, set, places, zoom());
      ctx.restore();
    },
  };
};
