import { cornersOf } from "./place";

/** A gradient in its own units. A radial one grows to its radius on the way from its start to its end. */
interface Run {
  start: DOMPoint;
  end: DOMPoint;
  radius: number;
  colorStops: { offset: number; color: string }[];
}

const MOST = 100;

/** In designs, a gradient runs once. One that begins again or runs back is written out as far as it is seen in the box, whose place `box` tells. */
export function repeated(run: Run, spread: number, box: DOMMatrix): Run {
  const isBackAndForth = spread === SVGGradientElement.SVG_SPREADMETHOD_REFLECT;
  if (!isBackAndForth && spread !== SVGGradientElement.SVG_SPREADMETHOD_REPEAT) return run;
  const { start, end, radius, colorStops } = run;
  const [x, y] = [end.x - start.x, end.y - start.y];
  const reached = cornersOf(box).map((corner) => {
    const [toX, toY] = [corner.x - start.x, corner.y - start.y];
    return radius ? Math.hypot(toX, toY) / (radius - Math.hypot(x, y)) : (toX * x + toY * y) / (x * x + y * y);
  });
  const first = radius ? 0 : Math.floor(Math.min(...reached));
  const times = Math.ceil(Math.max(...reached)) - first;
  if (!(times > 0 && times <= MOST)) return run;

  const there = [{ ...colorStops[0]!, offset: 0 }, ...colorStops, { ...colorStops.at(-1)!, offset: 1 }];
  const back = there.map(({ offset, color }) => ({ offset: 1 - offset, color })).reverse();
  const after = (runs: number) => new DOMPoint(start.x + runs * x, start.y + runs * y);
  return {
    start: after(first),
    end: after(first + times),
    radius: radius * times,
    colorStops: Array.from({ length: times }, (_, at) =>
      (isBackAndForth && (first + at) % 2 !== 0 ? back : there).map(({ offset, color }) => ({ offset: (at + offset) / times, color }))).flat(),
  };
}
