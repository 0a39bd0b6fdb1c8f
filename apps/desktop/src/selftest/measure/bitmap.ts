/** Pixels in the order blue, green, red, alpha; rows from the top without gaps. */
export interface Bitmap {
  width: number;
  height: number;
  bytes: Uint8Array;
}

export type Colour = [red: number, green: number, blue: number];
export const near = (wanted: Colour, within = 40) => (colour: Colour) => colour.every((channel, i) => Math.abs(channel - wanted[i]!) <= within);

/** By how many steps, of 255, two pictures of one size differ on average. */
export const differenceOf = (one: Bitmap, other: Bitmap): number =>
  one.bytes.reduce((sum, value, i) => sum + Math.abs(value - other.bytes[i]!), 0) / one.bytes.length;

/** The viewer's grey around a page. */
export const chrome = ({ bytes }: Bitmap, i: number) => {
  const [blue, green, red] = [bytes[i]!, bytes[i + 1]!, bytes[i + 2]!];
  return blue < 130 && Math.abs(blue - green) < 10 && Math.abs(green - red) < 10;
};
export const paper = ({ bytes }: Bitmap, i: number) => bytes[i]! > 235 && bytes[i + 1]! > 235 && bytes[i + 2]! > 235;

/** Whether there is more than the viewer's grey. */
export function showsPage(picture: Bitmap): boolean {
  let page = false;
  eachPixel(picture, { from: 0, to: 1, rows: 4, columns: 4 }, (i) => (page ||= !chrome(picture, i)));
  return page;
}

/** What the only page shows at a place, given as shares of its sides. */
export function colourAt(picture: Bitmap, { x, y }: { x: number; y: number }): Colour {
  let [left, top, right, bottom] = [Infinity, Infinity, 0, 0];
  eachPixel(picture, { from: 0, to: 1 }, (i, column) => {
    if (chrome(picture, i)) return;
    const row = (i / 4 - column) / picture.width;
    [left, top, right, bottom] = [Math.min(left, column), Math.min(top, row), Math.max(right, column + 1), Math.max(bottom, row + 1)];
  });
  const at = (Math.floor(top + y * (bottom - top)) * picture.width + Math.floor(left + x * (right - left))) * 4;
  return [2, 1, 0].map((channel) => picture.bytes[at + channel]!) as Colour;
}

/** The share of a band's page pixels that carry ink; the band's ends are shares of the height. */
export function inkIn(picture: Bitmap, from: number, to: number): number {
  let [page, inked] = [0, 0];
  eachPixel(picture, { from, to, columns: 2 }, (i) => {
    if (chrome(picture, i)) return;
    page += 1;
    if (!paper(picture, i)) inked += 1;
  });
  return page > 0 ? inked / page : 0;
}

/** The commonest colour of the page, to sixteen steps a channel. */
export function pageColour(picture: Bitmap): { red: number; green: number; blue: number } {
  const counts = new Map<number, number>();
  eachPixel(picture, { from: 0, to: 1, rows: 2, columns: 2 }, (i) => {
    if (chrome(picture, i)) return;
    const colour = (picture.bytes[i + 2]! >> 4) * 256 + (picture.bytes[i + 1]! >> 4) * 16 + (picture.bytes[i]! >> 4);
    counts.set(colour, (counts.get(colour) ?? 0) + 1);
  });
  let [commonest, most] = [0, 0];
  for (const [colour, count] of counts) if (count > most) [commonest, most] = [colour, count];
  const channel = (value: number) => (value & 15) * 16 + 8;
  return { red: channel(commonest >> 8), green: channel(commonest >> 4), blue: channel(commonest) };
}

/** Between which columns a band carries ink. */
export function inkEdges(picture: Bitmap, from: number, to: number): { left: number; right: number; width: number } | null {
  let [left, right] = [Infinity, -1];
  eachPixel(picture, { from, to }, (i, x) => {
    if (chrome(picture, i) || paper(picture, i)) return;
    left = Math.min(left, x);
    right = Math.max(right, x);
  });
  return right < 0 ? null : { left, right, width: right - left + 1 };
}

function eachPixel({ width, height }: Bitmap, { from, to, rows = 1, columns = 1 }: { from: number; to: number; rows?: number; columns?: number }, visit: (i: number, x: number) => void): void {
  for (let y = Math.round(height * from); y < Math.round(height * to); y += rows) {
    for (let x = 0; x < width; x += columns) visit((y * width + x) * 4, x);
  }
}
