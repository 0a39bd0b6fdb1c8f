/** How many pixels of a picture stand for one of the page: enough for print, unless the page is printed very large. */
const PICTURE_SCALE = 4;
let printScale = PICTURE_SCALE;

export const pictureScale = (): number => printScale;

/** Writes a page into a file, of which each pixel is printed with so many `dots` side by side. */
export function withDots<R>(dots: number, write: () => R): R {
  printScale = Math.max(PICTURE_SCALE, dots);
  try {
    return write();
  } finally {
    printScale = PICTURE_SCALE;
  }
}
