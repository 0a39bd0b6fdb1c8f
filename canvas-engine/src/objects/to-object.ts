import { BaseFabricObject, type ElementFields, InteractiveFabricObject } from "../model";
import type { Hook } from "../util/install-once";

/** In the order of stored records. The compiler misses none of the document's fields; the others are the object model's own. */
const FIELDS = {
  id: true,
  zunElementId: true,
  zunElementType: true,
  zunElementType2: true,
  zunStyles: true,
  zunName: true,
  zunMineType: true,
  zunColors: true,
  locked: true,
  hidden: true,
  customerLocked: true,
  selectable: true,
  evented: true,
  perPixelTargetFind: true,
  zunTagId: true,
  zunReplacePhoto: true,
  zunShapeSrc: true,
  zunIsWatermark: true,
  globalCompositeOperationInDownload: true,
  zunFlowObjectId: true,
  zunFlowObjectPercent: true,
  zunForceText: true,
  zunSelectionControl: true,
  _controlsVisibility: true,
  zunTypeText: true,
  zunMultipleStyles: true,
  zunTurnOffDelete: true,
  zunCanClipPath: true,
  zunIsFrame: true,
  zunReviewSrc: true,
  zunActiveFirst: true,
  zunIsFreeze: true,
  lockMovementX: true,
  lockMovementY: true,
  lockScalingX: true,
  lockScalingY: true,
  hasControls: true,
  zunAnimations: true,
  zunAnimationType: true,
  videoSrc: true,
  spriteSrc: true,
  zunCurrentTime: true,
  zunShowOnAllPages: true,
  zunFrameTime: true,
  zunAnimationOption: true,
  groupId: true,
  zunIsEndPage: true,
  zunTextPathType: true,
  zunIsRemoveBg: true,
  canRemoveBg: true,
  zunFixCutOffText: true,
  zunAllowWhitespace: true,
  zunActivateCalendar: true,
  zunCalendarDate: true,
} satisfies Record<keyof ElementFields, true> & Partial<Record<Exclude<keyof InteractiveFabricObject, "toString">, true>>;

/** What a design stores of an element beside the object model's own properties. */
export const ELEMENT_FIELDS = Object.keys(FIELDS);

/** Every record of an object carries the document's own fields. */
export const ToObjectHook: Hook = {
  hook() {
    BaseFabricObject.customProperties = [...ELEMENT_FIELDS];
    // The object model adds those of the object's class too, which would be the same list again.
    InteractiveFabricObject.customProperties = [];
  },
};
