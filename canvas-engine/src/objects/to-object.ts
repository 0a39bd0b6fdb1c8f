import { BaseFabricObject, type ElementFields, InteractiveFabricObject } from "../model";
import type { Hook } from "../util/install-once";

/** What a design stores of an element beside the object model's own properties. */
export const ELEMENT_FIELDS = [
  "id",
  "zunElementId",
  "zunElementType",
  "zunElementType2",
  "zunStyles",
  "zunName",
  "zunMineType",
  "zunColors",
  "locked",
  "hidden",
  "customerLocked",
  "selectable",
  "evented",
  "perPixelTargetFind",
  "zunTagId",
  "zunReplacePhoto",
  "zunShapeSrc",
  "zunIsWatermark",
  "globalCompositeOperationInDownload",
  "zunFlowObjectId",
  "zunFlowObjectPercent",
  "zunForceText",
  "zunSelectionControl",
  "_controlsVisibility",
  "zunTypeText",
  "zunMultipleStyles",
  "zunTurnOffDelete",
  "zunCanClipPath",
  "zunIsFrame",
  "zunReviewSrc",
  "zunActiveFirst",
  "zunIsFreeze",
  "lockMovementX",
  "lockMovementY",
  "lockScalingX",
  "lockScalingY",
  "hasControls",
  "zunAnimations",
  "zunAnimationType",
  "videoSrc",
  "spriteSrc",
  "zunCurrentTime",
  "zunShowOnAllPages",
  "zunFrameTime",
  "zunAnimationOption",
  "groupId",
  "zunIsEndPage",
  "zunTextPathType",
  "zunIsRemoveBg",
  "canRemoveBg",
  "zunFixCutOffText",
  "zunAllowWhitespace",
  "zunActivateCalendar",
  "zunCalendarDate",
] as const satisfies (keyof ElementFields | keyof InteractiveFabricObject)[];

/** Every record of an object carries the document's own fields. */
export const ToObjectHook: Hook = {
  hook() {
    BaseFabricObject.customProperties = [...ELEMENT_FIELDS];
    // The object model adds those of the object's class too, which would be the same list again.
    InteractiveFabricObject.customProperties = [];
  },
};
