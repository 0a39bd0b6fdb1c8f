import { type Control, controlsUtils, type FabricObject, type InteractiveFabricObject, Line, Point, util } from "../model";
import { isText } from "../util/kinds";

/** A handle on the end of a line, not on the wider frame around it: the line would stop short of where it is pulled. */
export function atLineEnd(control: Control): Control {
  const { actionHandler } = control;
  const room = (line: FabricObject) => {
    const outline = line.height || line.strokeLineCap !== "butt" ? 0 : line.strokeWidth / 2;
    return outline + line.padding / line.canvas!.getZoom();
  };
  control.positionHandler = (size, matrix, object) => {
    const line = object as FabricObject;
    // On a very short line the two would lie on each other.
    const apart = Math.max(size.x - 2 * room(line) * line.canvas!.getZoom(), 2 * line.cornerSize);
    return new Point(control.x * apart, 0).transform(matrix);
  };
  control.actionHandler = (event, transform, x, y) => {
    const rest = new Point(2 * control.x * room(transform.target), 0).rotate(util.degreesToRadians(transform.target.angle));
    return actionHandler(event, transform, x + rest.x, y + rest.y);
  };
  return control;
}

/** On a thin line, two opposite handles lie on each other. Whichever is taken, the line grows to the side where the mouse is. */
export function thickenTowardsMouse(first: Control, last: Control, axis: "X" | "Y") {
  const { actionHandler } = first;
  const [side, length, near, far] = axis === "X" ? (["x", "width", "left", "right"] as const) : (["y", "height", "top", "bottom"] as const);
  first.actionHandler = last.actionHandler = (event, transform, x, y) => {
    const { target, original, originX, originY } = transform;
    const held = axis === "X" ? originX : originY;
    const isThin = transform[length] * transform[`scale${axis}`] * target.canvas!.getZoom() < target.cornerSize / 2;
    const way = controlsUtils.getLocalPoint(transform, originX, originY, x, y)[side];
    if (isThin && (held === near ? way < 0 : held === far && way > 0)) {
      target.set({ left: original.left, top: original.top, [`scale${axis}`]: original[`scale${axis}`] });
      Object.assign(transform, { [`origin${axis}`]: held === near ? far : near, [`sign${axis}`]: undefined });
    }
    return actionHandler(event, transform, x, y);
  };
}

/** Also a rectangle or a drawing that is as thin as one on the screen. */
export function isLine(object: InteractiveFabricObject): boolean {
  const isThin = (side: number) => side * object.canvas!.getZoom() < object.cornerSize / 2;
  return object instanceof Line || (!isText(object) && isThin(object.getScaledHeight()) !== isThin(object.getScaledWidth()));
}
