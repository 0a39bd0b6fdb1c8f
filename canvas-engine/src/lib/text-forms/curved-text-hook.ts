import { BaseFabricObject, type Canvas, type Textbox } from "../../model";
import type { Hook } from "../../util/install-once";
import type { CurvedText } from "../curved-text/curved-text";
import { asCurvedText, asTextbox, type CurveOption, putInPlace } from "./conversions";
import type { AnyText } from "./text-settings";

declare module "../../model" {
  interface BaseFabricObject {
    /** These put a text of another form, with the same id, in the place of this one. */
    toTextbox(canvas: Canvas, isSetActive?: boolean): Textbox;
    toCurvedText(canvas: Canvas, option: CurveOption, isSetActive?: boolean): CurvedText;
  }
}

export const CurvedTextHook: Hook = {
  hook() {
    Object.assign(BaseFabricObject.prototype, {
      toTextbox(this: AnyText, canvas: Canvas, isSetActive = true) {
        return putInPlace(canvas, this, asTextbox(this, canvas.zun_canvas_width), isSetActive);
      },
      toCurvedText(this: AnyText, canvas: Canvas, option: CurveOption, isSetActive = true) {
        return putInPlace(canvas, this, asCurvedText(this, option), isSetActive);
      },
    });
  },
};
