import type { Canvas, FabricObject } from "../model";
import { isText } from "../util/kinds";
import { findMaskCopies, forgetMaskCopies } from "./mask-copies";

declare module "../model" {
  interface FabricObject {
    /** A picture that offers itself to be exchanged when it is selected. */
    zunReplaceImage?: boolean;
  }
}

/** What a finger can still hit beside the handles, in pixels. */
const SMALL_TEXT = 120;

export function onSelection(canvas: Canvas, { target }: { selected: FabricObject[]; target?: FabricObject }) {
  if (target?.zunElementType === "image" && target.zunReplaceImage) canvas.fire("zun_replace_photo", {});
  if (globalThis.disableSelectionListener) return;
  if (globalThis.isMobile && target?.type === "textbox") padSmallText(target);
  findMaskCopies(canvas);
}

function padSmallText(text: FabricObject) {
  const isSmall = text.getScaledWidth() < SMALL_TEXT || text.getScaledHeight() < SMALL_TEXT;
  text.padding = isSmall ? 10 : 0;
  text.setCoords();
}

export function onDeselection({ deselected = [] }: { deselected?: FabricObject[] }) {
  for (const object of deselected) {
    if (isText(object)) object.padding = 0;
    object.setCoords();
  }
  if (!globalThis.disableSelectionListener) forgetMaskCopies();
}
