import type { PageObject } from "../editing/editing";

export interface MotionSummary {
  /** Null: the page's effect decides; "none": the element stays still. */
  type: string | null;
  /** Letter by letter. */
  textAnimations: boolean;
}

/** A text that masks something moves whole. */
export const readMotion = (object: PageObject, masks: boolean): MotionSummary => ({
  type: object.zunAnimationType || null,
  textAnimations: object.zunElementType === "text" && !masks,
});
