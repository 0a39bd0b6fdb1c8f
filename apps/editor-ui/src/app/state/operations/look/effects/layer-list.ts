/** How a list of strokes or shadows is changed. Entry 0 is the element's own, the others are drawn behind it. */
export const layerList = <T extends object>(list: readonly T[]) => ({
  with: (index: number, patch: Partial<T>): T[] => list.map((entry, at) => (at === index ? { ...entry, ...patch } : entry)),
  without: (index: number): T[] => list.filter((_entry, at) => at !== index),
  /** Null where there is no neighbour to change places with. */
  moved(index: number, by: number): T[] | null {
    const to = index + by;
    if (!(index in list) || !(to in list)) return null;
    return list.map((entry, at) => (at === index ? list[to]! : at === to ? list[index]! : entry));
  },
});
