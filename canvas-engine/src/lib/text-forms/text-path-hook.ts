import { BaseFabricObject, type Canvas, Point, type TextPath } from "../../model";
import type { Hook } from "../../util/install-once";
import { asTextPath, lineFor, putInPlace } from "./conversions";
import { pathData, type TextPathOption } from "./path-data";
import type { AnyText } from "./text-settings";

declare module "../../model" {
  interface BaseFabricObject {
    getPathString(canvas: Canvas, option: TextPathOption): string;
    /** Puts a text on a path, with the same id, in the place of this one. */
    toTextPath(canvas: Canvas, option: TextPathOption, isSetActive?: boolean): TextPath;
    /** Gives a text on a path another line. The line's own zero point stays where it is. */
    setPathOfText(canvas: Canvas, option: TextPathOption): void;
  }
}

export const TextPathHook: Hook = {
  hook() {
    Object.assign(BaseFabricObject.prototype, {
      getPathString: (canvas: Canvas, option: TextPathOption) => pathData(canvas.zun_canvas_width, option),
      toTextPath(this: AnyText, canvas: Canvas, option: TextPathOption, isSetActive = true) {
        return putInPlace(canvas, this, asTextPath(this, canvas.zun_canvas_width, option), isSetActive);
      },
      setPathOfText(this: TextPath, canvas: Canvas, option: TextPathOption) {
        const zero = zeroPoint(this);
        this.set({ path: lineFor(canvas.zun_canvas_width, option) });
        const { x, y } = zero.subtract(zeroPoint(this));
        this.set({ left: this.left + x, top: this.top + y });
        this.setCoords();
        canvas.renderAll();
      },
    });
  },
};

/** Where the path's own coordinates begin. */
const zeroPoint = (text: TextPath): Point => new Point(text.path?.pathOffset ?? new Point()).scalarMultiply(-1).transform(text.calcOwnMatrix());
