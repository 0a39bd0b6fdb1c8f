/** Which parts of the drawings become pictures of their own. The other parts stay texts and plain shapes. */
import type { Cutting } from "./compose";

/**
 * Parts are counted in the order of the drawing, with `from` and `to` both included: 1 to 72 and
 * 73 to 144 meet without overlapping. A box reads left, top, right, bottom, so 330, 760, 750, 1050
 * ends in the lower right corner of a 750 by 1050 card.
 */
export const WEDDING: Cutting[] = [
  { name: "eucalyptus-top", from: 1, to: 72, box: [0, 0, 420, 290] },
  { name: "eucalyptus-bottom", from: 73, to: 144, box: [330, 760, 750, 1050] },
  { name: "blossom-top", from: 145, to: 147, box: [0, 12, 248, 256] },
  { name: "blossom-bottom", from: 148, to: 150, box: [504, 796, 750, 1040] },
];
export const FIGS: Cutting[] = [{ name: "figs", from: 4, to: 33, box: [350, 145, 850, 505] }];
export const LEMON: Cutting[] = [{ name: "lemon-slice", from: 3, to: 3, box: [230, 130, 490, 390] }];
export const AWNING: Cutting[] = [{ name: "awning", from: 1, to: 10, box: [0, 0, 540, 222] }];
/**
 * The awning has to stay first: the market day flyer takes the first element of the composed page
 * as its awning and stretches that one alone.
 */
export const MARKET: Cutting[] = [...AWNING, { name: "apple", from: 13, to: 16, box: [170, 490, 370, 724] }];
export const STARS: Cutting[] = [{ name: "stars", from: 1, to: 80, box: [0, 0, 750, 770] }];
/** Above the words that stand in the sky. */
export const HIGH_STARS: Cutting[] = [{ name: "high-stars", from: 1, to: 80, box: [0, 0, 750, 390] }];
export const MOON: Cutting[] = [{ name: "moon-and-clouds", from: 81, to: 83, box: [24, 140, 664, 576] }];
/**
 * Kept apart from the moon, so that a page can set its words after the moon and lay the clouds on
 * last.
 */
export const CLOUDS: Cutting[] = [{ name: "cloud-bank", from: 84, to: 87, box: [0, 750, 750, 1050] }];
export const FOREST: Cutting[] = [{ name: "winter-forest", from: 2, to: 79, box: [0, 398, 750, 1050] }];
export const SNOW: Cutting[] = [{ name: "snowfall", from: 80, to: 139, box: [0, 20, 750, 768] }];
/**
 * The same parts as SNOW, but the box ends at 212, just above the headline of `winterEvening`,
 * whose own box begins near 216.
 */
export const HIGH_SNOW: Cutting[] = [{ name: "high-snow", from: 80, to: 139, box: [0, 20, 750, 212] }];
export const BALLOONS: Cutting[] = [
  { name: "confetti", from: 1, to: 46, box: [30, 15, 750, 1050] },
  { name: "balloons", from: 47, to: 66, box: [100, 50, 655, 612] },
];
export const SUNSET: Cutting[] = [{ name: "sunset-arch", from: 2, to: 38, box: [195, 95, 885, 1000] }];
export const NIGHT: Cutting[] = [
  { name: "lanterns", from: 1, to: 50, box: [0, 0, 750, 420] },
  { name: "hills", from: 51, to: 53, box: [0, 790, 750, 1050] },
];
export const BOUQUET: Cutting[] = [{ name: "bouquet", from: 0, to: 17, box: [0, 0, 240, 290] }];
