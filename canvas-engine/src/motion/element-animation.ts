import type { Size } from "@wenucraft/design-format";

/** How something stands on the page: at rest, or at one moment of its animation. `left` and `top` are those of the point by which it is moved. */
export interface Look {
  left: number;
  top: number;
  angle: number;
  scaleX: number;
  scaleY: number;
  opacity: number;
}

/** What an animation measures of an element, or of one of its letters, at rest. */
export interface Rest extends Look, Size {
  /** The box around it on the page, turned and scaled as it is. */
  box: Size;
  center: { x: number; y: number };
}

export interface Scene {
  element: Rest;
  /** What moves: the element itself, or one of its letters. */
  target: Rest;
  /** Which letter it is, of how many. */
  index: number;
  count: number;
  page: Size;
  /** Seconds that the timing gives the animation. */
  span: number;
  /** The easing's whole name, its numbers included. */
  ease: string;
}

/** One movement. What `to` leaves out ends at rest. */
export interface Move {
  from: Partial<Look>;
  to?: Partial<Look>;
  /** Seconds after the animation's start; at once when left out. */
  delay?: number;
  /** The whole span when left out. */
  seconds?: number;
  /** The scene's when left out. */
  ease?: string;
  /** How many more times it plays. */
  repeat?: number;
}

export type Anchor = readonly [x: "left" | "center" | "right", y: "top" | "center" | "bottom"];

/** A way for an element to enter its page. */
export interface ElementAnimation {
  /** The easing's name, as designs store it. */
  defaultEase: string;
  /** Moves a text's letters, whatever its timing says. */
  byLetters?: boolean;
  /** The point that stays where it is while the element turns and grows; its own origin when left out. */
  anchor?: Anchor;
  /** Shown by something beside the element: a bar that uncovers it, or a window in which its letters roll by. */
  through?: "bar" | "window";
  /** One movement after the other. */
  moves(scene: Scene): Move[];
}

/** Stored names carry no numbers; these are the usual ones. */
const USUAL: [part: string, known: string[], numbers: string][] = [
  ["back.", ["(9)"], "(9)"],
  ["elastic.", ["(1, 0.3)"], "(1, 0.3)"],
  ["slow", ["(0.5, 0.7, false)"], "(0.5, 0.7, false)"],
  ["steps", ["(3)", "(1)"], "(3)"],
];

/** An easing's name with the numbers that it lacks. */
export function getEasingConfig(name: string): string {
  const rule = USUAL.find(([part, known]) => name.includes(part) && !known.some((numbers) => name.includes(numbers)));
  return rule ? name + rule[2] : name;
}
