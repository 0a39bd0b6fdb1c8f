/** About four photos of 12 megapixels. */
const MOST_PIXELS = 48e6;

const kept = new Map<string, HTMLCanvasElement>();

/** Finds a bitmap that was filtered before, or filters it now. Undo makes pictures anew, and filtering takes seconds; nobody may paint on these. */
export function filteredBitmap(key: string, filter: () => HTMLCanvasElement): HTMLCanvasElement {
  const bitmap = kept.get(key) ?? filter();
  // The one used last goes last.
  kept.delete(key);
  kept.set(key, bitmap);
  let pixels = 0;
  for (const [name, { width, height }] of [...kept].reverse()) {
    pixels += width * height;
    if (pixels > MOST_PIXELS && name !== key) kept.delete(name);
  }
  return bitmap;
}
