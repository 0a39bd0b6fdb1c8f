import { classRegistry, type Point, Textbox, type TextboxProps } from "../../model";
import type { PatternSettings } from "./pattern";
import { tiled } from "./tiled";

/** A text box that is repeated over the page. */
export class TextboxPattern extends tiled(Textbox) {
  static override type = "textboxPattern";

  constructor(text: string, settings: Partial<TextboxProps & PatternSettings> = {}) {
    super(text, settings);
  }

  /** While it is typed into, only the source's own box counts. */
  override containsPoint(point: Point): boolean {
    return this.isEditing ? Textbox.prototype.containsPoint.call(this, point) : true;
  }

  override reCreateObjects(): void {
    this.minScaleLimit = Math.round(Math.min(0.1, 1 / Math.max(this.width, this.height)) * 100) / 100;
    super.reCreateObjects();
  }
}

classRegistry.setClass(TextboxPattern);
