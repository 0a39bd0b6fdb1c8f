import { eases } from "animejs";

type Ease = (progress: number) => number;

/** Designs name easings by families of their own. */
const FAMILIES: Record<string, string> = {
  power1: "Quad", power2: "Cubic", power3: "Quart", power4: "Quint",
  sine: "Sine", circ: "Circ", expo: "Expo", bounce: "Bounce", back: "Back", elastic: "Elastic",
};
const WAYS: Record<string, string> = { in: "in", out: "out", inout: "inOut" };

/** The curve of a whole easing name, such as "back.out(9)"; of several lists of numbers the first counts. */
export function easeOf(name: string): Ease {
  const [, family = "", way = "out", list = ""] = /^(\w+)(?:\.(\w+))?(?:\(([^)]*)\))?/.exec(name) ?? [];
  const numbers = list.split(",").map(Number).filter((number) => Number.isFinite(number) && number > 0);
  if (family === "none" || family === "linear") return (progress) => progress;
  if (family === "steps") return steps(numbers[0] ?? 3);
  if (family === "slow") return slow(numbers[0] ?? 0.5, numbers[1] ?? 0.7);
  const curve = FAMILIES[family] && WAYS[way.toLowerCase()] ? `${WAYS[way.toLowerCase()]}${FAMILIES[family]}` : "outQuad";
  const ease = eases[curve as keyof typeof eases] as Ease | ((...numbers: number[]) => Ease);
  return family === "back" || family === "elastic" ? (ease as (...numbers: number[]) => Ease)(...numbers) : (ease as Ease);
}

/** The start lasts as long as each step does. */
const steps = (count: number): Ease => (progress) => (progress >= 1 ? 1 : Math.floor((count + 1) * progress) / count);

/** Fast, then slow for a part of the way, then fast again. */
function slow(part: number, power: number): Ease {
  const edge = (1 - Math.min(part, 1)) / 2;
  return (progress) => {
    const even = progress + (0.5 - progress) * power;
    if (progress < edge) return even - (1 - progress / edge) ** 4 * even;
    if (progress > 1 - edge) return even + (progress - even) * ((progress - 1 + edge) / edge) ** 4;
    return even;
  };
}
