import { svgElements } from "./svg-elements";

/**
 * Whether a drawing has more parts than this once its `<use>` elements are drawn: nested ones multiply. A long file may have
 * `mostGrowth` times what is written in it.
 */
export function repeatsTooMuch(svg: Uint8Array, mostParts: number, mostGrowth = 0): boolean {
  // Every encoding writes tags alike, but for zeros in between.
  const text = new TextDecoder("latin1").decode(svg).replaceAll("\0", "");
  if (!/<(?:[^\s<>:]*:)?use[\s/>]/.test(text)) return false;
  const { ends, ids, repeated } = svgElements(text);
  const most = Math.max(mostParts, mostGrowth * ends.length);
  // Goes through it as a program that draws it, and gives up where that one should.
  const open = [{ start: -1, at: 0, end: ends.length }];
  const isOpen = new Set<number>();
  for (let count = 0; count <= most; count += 1) {
    while (open.at(-1)!.at === open.at(-1)!.end) {
      isOpen.delete(open.pop()!.start);
      if (open.length === 0) return false;
    }
    const start = ids.get(repeated.get(open.at(-1)!.at++) ?? "");
    // What repeats itself isn't drawn.
    if (start === undefined || isOpen.has(start)) continue;
    isOpen.add(start);
    open.push({ start, at: start, end: ends[start]! });
  }
  return true;
}
