import type { Size } from "@wenucraft/design-format";
import type { ElementFields } from "../model";
import { ElementAnimationFactory } from "./animations";
import type { ElementAnimation, Look, Scene } from "./element-animation";
import { readTiming } from "./timing";

type Fields = "zunElementType" | "zunMineType" | "zunAnimationType" | "zunAnimationOption" | "zunFlowObjectId";

/** What an effect looks at: an element's record, or the element itself. */
export type TimedElement = Pick<ElementFields, Fields> & {
  top?: number;
  clipPath?: object | null;
  /** Shows a picture, though it is none: the mask of one. */
  isPhoto?: boolean;
};

/** When and how one element enters, in seconds on the design's clock. */
export interface AnimationItem<Element = TimedElement> {
  element: Element;
  startTime: number;
  endTime: number;
  /** As designs store it. */
  ease: string;
  splitText: boolean;
  animation: ElementAnimation;
}

export interface TimedPage extends Size {
  /** Seconds before the page; the first one's when left out. */
  start?: number;
  /** How long the page lasts. Without it elements enter one after another however long that takes. */
  seconds?: number;
}

/** What moves the elements that have no animation of their own. */
interface Rules {
  photo(element: TimedElement, page: Size): ElementAnimation;
  /** Texts are counted from 1. */
  text(number: number, isHighest: boolean): ElementAnimation;
}

/** Seconds that an element takes to enter. */
const SLOT = 0.5;

const enter = (from: (scene: Scene) => Partial<Look>): ElementAnimation => ({ defaultEase: "bounce.out", moves: (scene) => [{ from: from(scene) }] });
const height = ({ element }: Scene) => element.height * element.scaleY;
const width = ({ element }: Scene) => element.width * element.scaleX;

const fadeIn = enter(() => ({ opacity: 0 }));
const fromAbove = enter((scene) => ({ top: -height(scene) }));
const fromNearAbove = enter((scene) => ({ top: scene.element.top - 2 * height(scene) }));
const fromBelow = enter((scene) => ({ top: scene.page.height + height(scene) }));
const fromLeft = enter((scene) => ({ left: -width(scene) }));
const fromRight = enter((scene) => ({ left: scene.page.width + width(scene) }));

const topOf = ({ top = 0 }: TimedElement) => top;
/** The later of two at one height. */
const highestOf = (texts: TimedElement[]) => texts.reduce<TimedElement | null>((best, text) => (best && topOf(best) < topOf(text) ? best : text), null);
const fromBothSides: Rules["text"] = (number) => (number % 2 === 1 ? fromLeft : fromRight);

const EFFECTS: Record<string, Rules> = {
  effect1: { photo: () => fadeIn, text: (_, isHighest) => (isHighest ? fromAbove : fromNearAbove) },
  effect2: { photo: () => fromBelow, text: () => fromAbove },
  effect3: { photo: () => fromBelow, text: fromBothSides },
  effect4: { photo: (photo, page) => (topOf(photo) <= page.height / 2 ? fromAbove : fromBelow), text: fromBothSides },
};

/** Lets the elements of a page enter, from the bottom of the stack. */
export class Effect {
  constructor(private readonly rules: Rules) {}

  /** One item for each element that moves, in their order. */
  getItemsAnimationsWithEffect<Element extends TimedElement>(elements: Element[], page: TimedPage): AnimationItem<Element>[] {
    const { start = 0, seconds = Infinity } = page;
    // Of a text that comes by its letters, the last one begins when the first one has come.
    const latest = (animation: ElementAnimation | null) => start + Math.max(0, seconds - (animation?.byLetters ? 2 * SLOT : SLOT));
    const highest = highestOf(elements.filter(isText));
    const items: AnimationItem<Element>[] = [];
    let next = start;
    let texts = 0;
    for (const element of elements) {
      // Those that move by themselves, or not at all, count too.
      if (isText(element)) texts += 1;
      if (skip(element)) continue;
      const own = element.zunAnimationType ? ElementAnimationFactory.getElementAnimation(element.zunAnimationType) : null;
      const animation = own ?? this.ruleFor(element, page, texts, element === highest);
      const timing = readTiming(element);
      const startTime = timing ? start + timing.startTime : Math.min(next, latest(animation));
      const endTime = startTime + (timing?.duration ?? SLOT);
      next = Math.max(next, endTime);
      if (!animation) continue;
      // A timing's easing and letters are meant for an animation that the person has chosen.
      const ease = (own && timing?.easing) || animation.defaultEase;
      items.push({ element, startTime, endTime, ease, splitText: Boolean(own && timing?.splitText), animation });
    }
    return items;
  }

  /** A clip or a group takes its time and doesn't move. */
  private ruleFor(element: TimedElement, page: Size, number: number, isHighest: boolean): ElementAnimation | null {
    if (isPhoto(element)) return this.rules.photo(element, page);
    if (isText(element)) return this.rules.text(number, isHighest);
    return element.zunElementType === "shape" ? fadeIn : null;
  }
}

const effects = new Map(Object.entries(EFFECTS).map(([type, rules]) => [type, new Effect(rules)]));

export const EffectFactory = {
  getEffect(type: string): Effect {
    const effect = effects.get(type);
    if (!effect) throw new Error("This effect type is unsupported");
    return effect;
  },
};

/** Designs from elsewhere write that an element follows nothing. */
export const NO_LEADER = "__None__";

/** What is masked comes with its mask, a text that follows another with that one; "none" stands still. */
const skip = ({ clipPath, zunAnimationType, zunFlowObjectId }: TimedElement) =>
  Boolean(clipPath) || zunAnimationType === "none" || (zunFlowObjectId !== undefined && zunFlowObjectId !== NO_LEADER);

const isText = ({ zunElementType }: TimedElement) => zunElementType === "text";

const isPhoto = ({ zunElementType, zunMineType, isPhoto }: TimedElement) =>
  isPhoto === true || (zunElementType === "image" && !zunMineType?.includes("video"));
