import { ActiveSelection, Canvas, type FabricObject, IText, type Point, TextPath } from "../model";
import { isLine } from "../objects/line-handles";
import type { Hook } from "../util/install-once";
import { isText } from "../util/kinds";
import { withProps } from "../util/with-props";
import { isPattern } from "./patterns/pattern";

/** Pixels between a press and what it is meant for: no hand hits a single one. */
const NEAR = 4;

/** What stands outside its own box is hit there too: a pattern's tiles, the letters on a path. So is a thin line, a little beside it. */
export const HitBeyondBoxHook: Hook = {
  hook() {
    const canvas = Canvas.prototype as unknown as { _pointIsInObjectSelectionArea(object: FabricObject, point: Point): boolean };
    const isInBox = canvas._pointIsInObjectSelectionArea;
    canvas._pointIsInObjectSelectionArea = function (object, point) {
      return isPattern(object) || object instanceof TextPath ? object.containsPoint(point) : isInBox.call(this, object, point);
    };

    const search = Canvas.prototype.searchPossibleTargets;
    Canvas.prototype.searchPossibleTargets = function (objects, point) {
      const found = search.call(this, objects, point);
      const { target } = found;
      if (target && isLine(target)) return found;
      if (target && isText(target)) {
        // Letters are hit from further off, but not in place of a line that is nearer, unless they are being chosen.
        if ((target instanceof IText && target.isEditing) || withProps(this, { targetFindTolerance: NEAR }, () => this._checkTarget(target, point))) return found;
        const others = this.searchPossibleTargets(objects.filter((object) => object !== target), point);
        return others.target && isLine(others.target) ? others : found;
      }
      // Several that are chosen are moved together, also by the line at their edge.
      const [several] = objects;
      if (!target && several instanceof ActiveSelection) {
        const { target: seen } = this.searchPossibleTargets(this._objects, point);
        if (seen && isLine(seen) && several.contains(seen)) return { target: several, container: several, subTargets: [] };
      }
      // Between the lines of a table, most of a row means the row.
      const reach = target ? Math.min(NEAR, (Math.min(target.getScaledWidth(), target.getScaledHeight()) * this.getZoom()) / 4) : NEAR;
      const isWithin = (padding: number) => (line: FabricObject) => withProps(line, { padding }, () => this._checkTarget(line, point));
      const near = objects.slice(objects.indexOf(target!) + 1).filter(isLine).filter(isWithin(reach));
      // Of a double line, the one that is nearer.
      const line = near.findLast(isWithin(reach / 4)) ?? near.findLast(isWithin(reach / 2)) ?? near.at(-1);
      return line ? { target: line, container: line, subTargets: [] } : found;
    };
  },
};
