import { animate } from "animejs";
import { easeOf } from "./easing";
import type { Look, Move, Scene } from "./element-animation";

/** What moves, at any second after its animation's start. */
export interface Tween {
  lookAt(seconds: number): Look;
  /** When its last movement is over. */
  end: number;
}

/** The only file that moves anything by itself: everything else asks it where things are. */
export function tween(rest: Look, moves: Move[], { span, ease }: Pick<Scene, "span" | "ease">): Tween {
  const steps = moves.map((move) => {
    const { from, to = {}, delay = 0, seconds = span, repeat = 0 } = move;
    const moving = { ...from, ...to };
    const look = { ...rest };
    const properties = Object.keys(moving).map((name) => [name, { from: rest[name as keyof Look], to: rest[name as keyof Look], ...within(name as keyof Look, from, to) }]);
    const animation = animate(look, {
      ...Object.fromEntries(properties),
      ease: easeOf(move.ease ?? ease), duration: seconds * 1000, loop: repeat, autoplay: false, composition: "none",
    });
    return { delay, end: delay + seconds * (repeat + 1), look, animation };
  });

  return {
    end: Math.max(...steps.map(({ end }) => end)),
    lookAt(seconds) {
      const { delay, look, animation } = steps.findLast((step) => step.delay <= seconds) ?? steps[0];
      animation.seek((seconds - delay) * 1000);
      return look;
    },
  };
}

function within(name: keyof Look, from: Partial<Look>, to: Partial<Look>): { from?: number; to?: number } {
  return { ...(name in from && { from: from[name] }), ...(name in to && { to: to[name] }) };
}
