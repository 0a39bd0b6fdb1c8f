import { ActiveSelection, BaseFabricObject, Canvas, type ElementRecord, FabricImage, type FabricObject, type Point, revivePicture, Textbox, util } from "../../model";
import { mongoObjectId } from "../../util/element-id";
import type { Hook } from "../../util/install-once";
import { ImagePattern } from "./image-pattern";
import { isPattern } from "./pattern";
import { TextboxPattern } from "./textbox-pattern";

declare module "../../model" {
  interface BaseFabricObject {
    /** Conversions make a new element with a new id; putting it in the old one's place is the caller's. */
    toImagePattern(imagePatternRect?: FabricObject | null): Promise<ImagePattern>;
    toImage(): Promise<FabricImage>;
    toTextboxPattern(imagePatternRect?: FabricObject | null): TextboxPattern;
    toTextboxFromPattern(): Textbox;
    /** Around a move by code: brings along what belongs to patterns, alone or selected with others. */
    imagePatternBeforeUpdateMinions(target: FabricObject): void;
    imagePatternUpdateMinions(target: FabricObject): void;
  }
}

export const ImagePatternHook: Hook = {
  hook() {
    Object.assign(BaseFabricObject.prototype, conversions, moves);
    findByTiles();
  },
};

const conversions = {
  async toImagePattern(this: FabricImage, imagePatternRect: FabricObject | null = null) {
    const { shadow: _shadow, ...record } = plainRecord(this);
    const pattern = await convertPicture(this, record, ImagePattern);
    return pattern.set({ imagePatternRect });
  },
  toImage(this: ImagePattern) {
    return convertPicture(this, plainRecord(this));
  },
  toTextboxPattern(this: Textbox, imagePatternRect: FabricObject | null = null) {
    return new TextboxPattern(this.text, { ...textSettings(this), imagePatternRect });
  },
  toTextboxFromPattern(this: TextboxPattern) {
    return new Textbox(this.text, textSettings(this));
  },
};

const PATTERN = /^imagePattern/;

/** An object's record with a new id, without what makes it a pattern. */
function plainRecord(object: FabricObject): ElementRecord {
  const record = Object.entries(object.toObject()).filter(([name]) => !PATTERN.test(name));
  return { ...Object.fromEntries(record), id: mongoObjectId() } as ElementRecord;
}

/** The picture is at hand, so that a conversion can't fail for want of its file. */
const convertPicture = <P extends FabricImage>(picture: FabricImage, record: ElementRecord, Kind?: new (...args: never[]) => P) =>
  revivePicture(picture._originalElement, record, {}, Kind as never) as Promise<P>;

/** Gradients, shadows and masks go over as they are. */
function textSettings(text: Textbox) {
  const { type: _type, text: _text, clipPath: _mask, ...record } = plainRecord(text);
  return { ...record, ...util.pick(text, ["fill", "stroke", "shadow", "clipPath"]) };
}

const moves = {
  imagePatternBeforeUpdateMinions(this: FabricObject, target: FabricObject) {
    for (const pattern of patternsIn(this)) pattern.beforeUpdateMinions(target);
  },
  imagePatternUpdateMinions(this: FabricObject, target: FabricObject) {
    for (const pattern of patternsIn(this)) pattern.updateMinions(target);
  },
};

const patternsIn = (object: FabricObject) => [...(object instanceof ActiveSelection ? object.getObjects() : []), object].filter(isPattern);

/** Patterns are hit by their tiles too, which stand outside their box. */
function findByTiles() {
  const canvas = Canvas.prototype as unknown as { _pointIsInObjectSelectionArea(object: FabricObject, point: Point): boolean };
  const isInBox = canvas._pointIsInObjectSelectionArea;
  canvas._pointIsInObjectSelectionArea = function (object, point) {
    return isPattern(object) ? object.containsPoint(point) : isInBox.call(this, object, point);
  };
}
