import { EffectFactory, model, readTiming } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../editing/editing";
import { maskOf } from "./pictures/masks";

/** Seconds, counted from the start of the page. */
export interface TimingSummary {
  startTime: number;
  duration: number;
  easing: string;
  /** Letter by letter. */
  splitText: boolean;
}

export interface MotionSummary {
  /** Null: the page's effect decides; "none": the element stays still. */
  type: string | null;
  /** May move by its letters: a text that masks something moves whole. */
  textAnimations: boolean;
  /** Null: the page's effect decides. */
  timing: TimingSummary | null;
}

const DEFAULT_EASING = "power1.out";
const SHORTEST = 0.1;

/** A masked picture comes with its mask, so that its motion is the mask's. */
const moverOf = (object: PageObject, page: PageObject[]) => (object.clipPath && maskOf(object, page)) || object;

export function readMotion(object: PageObject, page: PageObject[], masks: boolean): MotionSummary {
  const mover = moverOf(object, page);
  return {
    type: mover.zunAnimationType || null,
    textAnimations: mover.zunElementType === "text" && mover === object && !masks,
    timing: readTiming(mover),
  };
}

function moving(editing: Editing): PageObject | null {
  const active = editing.active();
  return active && moverOf(active, editing.canvas()?.getObjects() ?? []);
}

/** How the selected element moves when its page plays. */
export const motionTiming = (editing: Editing) => ({
  /** When the page's effect lets the selected element enter, its own timing set aside; null for one that doesn't move by itself. */
  automaticTiming(effect: string | null, seconds?: number): TimingSummary | null {
    const canvas = editing.canvas();
    const mover = moving(editing);
    if (!canvas || !effect || !mover || mover instanceof model.ActiveSelection) return null;
    const { zunElementType, zunMineType, zunAnimationType, zunFlowObjectId, clipPath, top } = mover;
    const untimed = { zunElementType, zunMineType, zunAnimationType, zunFlowObjectId, clipPath, top };
    const elements = canvas.getObjects().filter((object) => !object.excludeFromExport).map((object) => (object === mover ? untimed : object));
    try {
      const page = { width: canvas.zun_canvas_width, height: canvas.zun_canvas_height, seconds };
      const item = EffectFactory.getEffect(effect).getItemsAnimationsWithEffect(elements, page).find(({ element }) => element === untimed);
      return item ? { startTime: hundredths(item.startTime), duration: hundredths(item.endTime - item.startTime), easing: item.ease, splitText: false } : null;
    } catch {
      // Designs from elsewhere may name effects and animations that this app doesn't have.
      return null;
    }
  },

  setTiming(timing: TimingSummary | null, commit = true): void {
    const object = moving(editing);
    if (!object) return;
    const zunAnimationOption = timing
      ? {
          startTime: Math.max(0, timing.startTime),
          duration: Math.max(SHORTEST, timing.duration),
          easing: timing.easing || DEFAULT_EASING,
          splitText: Boolean(timing.splitText),
        }
      : undefined;
    editing.change([object], () => object.set({ zunAnimationOption }), commit);
  },

  /** "none" keeps the element still; null leaves it to the page's effect. */
  setAnimation(type: string | null): void {
    const object = moving(editing);
    if (object) editing.change([object], () => object.set({ zunAnimationType: type || undefined }));
  },
});

const hundredths = (seconds: number) => Math.round(seconds * 100) / 100;
