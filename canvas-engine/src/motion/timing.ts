import type { AnimationOption } from "../model";

/** An element's own timing as the editor reads and plays it; null when the page's effect times the element. */
export function readTiming({ zunAnimationOption: stored }: { zunAnimationOption?: AnimationOption | null }): Required<AnimationOption> | null {
  const duration = Number(stored?.duration);
  if (!stored || !(duration > 0)) return null;
  const { easing } = stored;
  return {
    startTime: Number(stored.startTime) || 0,
    duration,
    easing: typeof easing === "string" && easing ? easing : "power1.out",
    splitText: Boolean(stored.splitText),
  };
}
