/** How often surfaces were emptied. */
let losses = 0;
const noteLoss = () => void (losses += 1);

/** Whoever draws for long compares what this answers before and after: with another answer, part of it may be black. */
export const timesEmptied = (): number => losses;

/** For every surface: the browser empties them all when a graphics driver restarts, as when a computer wakes up. */
export function noteWhenEmptied(surface: HTMLCanvasElement): void {
  surface.addEventListener("contextlost", noteLoss);
}

/** All that is kept from one drawing to the next is kept in one of these: it begins anew once surfaces were emptied. */
export function keptDrawings<K>(begin: () => K): () => K {
  let kept: K;
  let since = -1;
  return () => {
    if (since !== losses) [kept, since] = [begin(), losses];
    return kept;
  };
}
