import { keptDrawings } from "./kept-drawings";

/**
 * Keeps bitmaps that take long to make, up to so many pixels together: undo makes pictures anew. Nobody may paint on these.
 * What is in sight stays in any case, since each drawing needs all of it.
 */
export function keepBitmaps(mostPixels: number, isInSight: (bitmap: HTMLCanvasElement) => boolean = () => false) {
  const drawings = keptDrawings(() => new Map<string, HTMLCanvasElement>());

  /** Finds the bitmap that was made under this key before, or makes it now. */
  return (key: string, make: () => HTMLCanvasElement): HTMLCanvasElement => {
    const kept = drawings();
    const known = kept.get(key);
    const bitmap = known ?? make();
    // The one used last goes last.
    kept.delete(key);
    kept.set(key, bitmap);
    if (known) return bitmap;
    let pixels = 0;
    for (const [name, other] of [...kept].reverse()) {
      pixels += other.width * other.height;
      if (pixels > mostPixels && other !== bitmap && !isInSight(other)) kept.delete(name);
    }
    return bitmap;
  };
}
