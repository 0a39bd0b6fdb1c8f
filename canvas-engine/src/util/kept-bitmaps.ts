import { keptDrawings } from "./kept-drawings";

/** Keeps bitmaps that take long to make, up to so many pixels together: undo makes pictures anew. Nobody may paint on these. */
export function keepBitmaps(mostPixels: number) {
  const drawings = keptDrawings(() => new Map<string, HTMLCanvasElement>());

  /** Finds the bitmap that was made under this key before, or makes it now. */
  return (key: string, make: () => HTMLCanvasElement): HTMLCanvasElement => {
    const kept = drawings();
    const bitmap = kept.get(key) ?? make();
    // The one used last goes last.
    kept.delete(key);
    kept.set(key, bitmap);
    let pixels = 0;
    for (const [name, { width, height }] of [...kept].reverse()) {
      pixels += width * height;
      if (pixels > mostPixels && name !== key) kept.delete(name);
    }
    return bitmap;
  };
}
