import { ActiveSelection, BaseFabricObject, type ElementRecord, FabricImage, type FabricObject, revivePicture, Textbox } from "../../model";
import { mongoObjectId } from "../../util/element-id";
import type { Hook } from "../../util/install-once";
import { textSettings } from "../text-forms/text-settings";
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
    return new TextboxPattern(this.text, { ...plainSettings(this), imagePatternRect });
  },
  toTextboxFromPattern(this: TextboxPattern) {
    return new Textbox(this.text, plainSettings(this));
  },
};

const PATTERN = /^imagePattern/;

/** Settings with a new id, without what makes a pattern. */
function plain<R extends object>(settings: R): R {
  const own = Object.entries(settings).filter(([name]) => !PATTERN.test(name));
  return { ...Object.fromEntries(own), id: mongoObjectId() } as unknown as R;
}

const plainRecord = (object: FabricObject) => plain(object.toObject() as ElementRecord);
const plainSettings = (text: Textbox) => plain(textSettings(text));

/** The picture is at hand, so that a conversion can't fail for want of its file. */
const convertPicture = <P extends FabricImage>(picture: FabricImage, record: ElementRecord, Kind?: new (...args: never[]) => P) =>
  revivePicture(picture._originalElement, record, {}, Kind as never) as Promise<P>;

const moves = {
  imagePatternBeforeUpdateMinions(this: FabricObject, target: FabricObject) {
    for (const pattern of patternsIn(this)) pattern.beforeUpdateMinions(target);
  },
  imagePatternUpdateMinions(this: FabricObject, target: FabricObject) {
    for (const pattern of patternsIn(this)) pattern.updateMinions(target);
  },
};

const patternsIn = (object: FabricObject) => [...(object instanceof ActiveSelection ? object.getObjects() : []), object].filter(isPattern);
