/** What stands behind the first pages: the same drawings and letters, with the details. */
import type { ElementRecord } from "@wenucraft/design-format";
import { cutOut } from "./compose";
import { AWNING, BOUQUET, CLOUDS, FOREST, HIGH_SNOW, HIGH_STARS, LEMON, MOON, WEDDING } from "./cuttings";
import type { PageSpec } from "./designs";
import { shape, text } from "./elements";
import type { Files } from "./files";
import { font } from "./fonts";
import { mirrored, placed } from "./placing";

/**
 * The first page's branches and blossoms, turned over left to right. 750 has to be the width of
 * the card: a box from 0 to 420 then lands on 330 to 750.
 */
export function weddingDay(files: Files): PageSpec {
  // One entry of the timetable: the hour at baseline `y`, what happens 38 below it. Entries stand
  // 98 apart, which leaves 60 from one description to the next hour.
  const hour = (y: number, when: string, what: string) => [
    text({ text: when, font: font("Josefin Sans"), size: 17, fill: "#b07f4f", x: 375, y, letterSpacing: 5 }),
    text({ text: what, font: font("Cormorant Garamond", "400i"), size: 32, fill: "#4b5b50", x: 375, y: y + 38 }),
  ];
  return {
    background: "#f7f2e8",
    elements: [
      ...cutOut(files, "wedding", WEDDING).map((record) => mirrored(record, 750)),
      text({ text: "The day", font: font("Great Vibes"), size: 98, fill: "#2f4a3c", x: 375, y: 382 }),
      ...hour(468, "FOUR O’CLOCK", "the ceremony, under the old oak"),
      ...hour(566, "FIVE O’CLOCK", "lemonade and lawn games"),
      ...hour(664, "SEVEN O’CLOCK", "supper at the long table"),
      text({ text: "KINDLY REPLY BY 1 MAY", font: font("Josefin Sans"), size: 18, fill: "#57675b", x: 375, y: 800, letterSpacing: 3.4 }),
    ],
  };
}

/**
 * Takes no `files`, as the page is made of texts and plain shapes only.
 */
export function drinks(): PageSpec {
  const [ink, red] = ["#1d1d1b", "#b5472f"];
  // Glasses follow their heading at 36 and then every 34: for 354 that is 390, 424 and 458.
  // Nothing moves the next heading down, so a fourth glass at 492 would crowd the one at 520
  // unless the later numbers change too.
  const course = (y: number, name: string, ...glasses: string[]) => [
    text({ text: name, font: font("Josefin Sans", "600"), size: 17, fill: red, x: 275, y, letterSpacing: 5 }),
    ...glasses.map((glass, i) => text({ text: glass, font: font("Cormorant Garamond", "600"), size: 24, fill: ink, x: 275, y: y + 36 + i * 34 })),
  ];
  // The frame's margins are even once its stroke is counted: 23.2 + 502 + 1.6 leaves 23.2 of the
  // 550 on the right, and the height works out the same. That is far enough from the edge for
  // `intoBleed` to leave it alone.
  return {
    background: "#fbfaf6",
    elements: [
      shape("rect", "Frame", { left: 23.2, top: 23.2, width: 502, height: 802, fill: "", stroke: ink, strokeWidth: 1.6 }),
      text({ text: "To drink", font: font("Playfair Display", "700"), size: 66, fill: ink, x: 275, y: 130 }),
      shape("rect", "Rule", { left: 235, top: 158.5, width: 80, height: 3, fill: red }),
      ...course(222, "TO BEGIN", "Quince cordial and soda", "Cold cider from the orchard"),
      ...course(354, "TO SHARE", "A light red from the coast", "A white with some salt to it", "Water from the hill"),
      ...course(520, "TO END", "Mint tea, endless", "A small glass of something amber"),
      text({ text: "Refills are on the house", font: font("Playfair Display", "400i"), size: 21, fill: "#6a665c", x: 275, y: 776 }),
    ],
  };
}

/** Two more pictures of the story: one stall each. */
export function stalls(files: Files): PageSpec[] {
  // Both stalls share this layout. The pictures have to fit between the second line at 444 and the
  // place name at 842, and they are drawn before the place name.
  const stall = (goods: string, how: string, where: string, pictures: ElementRecord[]): PageSpec => ({
    background: "#f6f0e2",
    elements: [
      ...cutOut(files, "market", AWNING),
      text({ text: goods, font: font("Abril Fatface"), size: 104, fill: "#1f6f5c", x: 270, y: 372 }),
      text({ text: how, font: font("Abril Fatface"), size: 56, fill: "#1f6f5c", x: 270, y: 444 }),
      ...pictures,
      text({ text: where, font: font("Josefin Sans"), size: 27, fill: "#1c3f37", x: 270, y: 842, letterSpacing: 3.4 }),
    ],
  });
  // `left` and `top` come after the spread and replace what `placed` worked out, so they are
  // positions on the page, not shifts. This suits a single cutting; several would all land on the
  // same spot.
  const slice = (left: number, top: number, by: number) =>
    cutOut(files, "lemon", LEMON).map((record) => ({ ...placed(record, { by }), left, top }));
  // Moved but not resized: the box of 240 by 290 runs from 149 to 389 across, centred within a
  // pixel of 270, and from 484 to 774 down.
  const bouquet = cutOut(files, "bouquet", BOUQUET).map((record) => placed(record, { dx: 149, dy: 484 }));
  // Two small slices, 156 wide, stand 58 from either side. The large one, about 239 wide, comes
  // last because it overlaps both and lies in front.
  return [
    stall("Lemons", "by the crate", "THE BLUE CART, ROW TWO", [...slice(58, 570, 0.6), ...slice(326, 570, 0.6), ...slice(150, 510, 0.92)]),
    stall("Flowers", "by the armful", "NEXT TO THE FOUNTAIN", bouquet),
  ];
}

/**
 * The clouds close the list, so they lie over anything that reaches them. The moon at 0.56 and
 * moved by 182 runs from about 195 to 554, centred on the card, and ends near 343, above the
 * headline.
 */
export function babyDetails(files: Files): PageSpec {
  return {
    background: "#27375c",
    elements: [
      ...cutOut(files, "baby", HIGH_STARS),
      ...cutOut(files, "baby", MOON).map((record) => placed(record, { by: 0.56, dx: 182, dy: 20 })),
      text({ text: "Bring a story to read", font: font("Sacramento"), size: 88, fill: "#ffffff", x: 375, y: 480 }),
      text({ text: "SUNDAY 3 MAY, THREE O’CLOCK", font: font("Josefin Sans"), size: 25, fill: "#f7e3b0", x: 375, y: 556, letterSpacing: 5 }),
      text({ text: "Ida’s house, 12 Harbour Lane", font: font("Cormorant Garamond", "400i"), size: 34, fill: "#e9eefb", x: 375, y: 612 }),
      text({ text: "there is tea, cake and an empty shelf", font: font("Cormorant Garamond", "400i"), size: 34, fill: "#e9eefb", x: 375, y: 656 }),
      ...cutOut(files, "baby", CLOUDS),
    ],
  };
}

/**
 * The headline has two lines: `y` is the baseline of the first, and the second follows about 110
 * lower, near 400, which leaves room before 470. The forest moves down by 190, so its box runs
 * from 588 to 1240, past the foot of the card, and covers the lower bleed without being stretched
 * there.
 */
export function winterEvening(files: Files): PageSpec {
  return {
    background: "#23463f",
    elements: [
      ...cutOut(files, "winter", HIGH_SNOW),
      text({ text: "Come in\nfrom the cold", font: font("Playfair Display", "400i"), size: 84, fill: "#ffffff", x: 375, y: 290 }),
      text({ text: "SOUP AND A FIRE", font: font("Josefin Sans"), size: 24, fill: "#f0c9a8", x: 375, y: 470, letterSpacing: 4 }),
      text({ text: "21 DECEMBER, FROM FIVE", font: font("Josefin Sans"), size: 24, fill: "#f0c9a8", x: 375, y: 508, letterSpacing: 4 }),
      ...cutOut(files, "winter", FOREST).map((record) => placed(record, { dy: 190 })),
    ],
  };
}
