/** The example designs: a small studio's work for parties, markets and kitchens. */
import type { DesignPage, ElementRecord, PrintSize } from "@wenucraft/design-format";
import { compose, type Cutting, cutOut } from "./compose";
import { shape, text, withIds } from "./elements";
import type { Files } from "./files";
import { font } from "./fonts";
import { customerCopy, partyTemplate, videoInvitation } from "./special";

export interface SeedDesign {
  id: string;
  name: string;
  tags: string[];
  width: number;
  height: number;
  print?: PrintSize;
  /** Inches on each side. */
  bleed?: number;
  /** Bought in the shop: its fonts may not be passed on. */
  fromShop?: boolean;
  video?: boolean;
  pages: (files: Files) => PageSpec[];
  music?: (files: Files) => Record<string, unknown>;
}

export interface PageSpec {
  elements: ElementRecord[];
  background: string | null;
  effect?: string;
  time?: number;
}

const inches = (width: number, height: number): PrintSize => ({ width, height, unit: "in" });
const CARD = { width: 750, height: 1050, print: inches(5, 7), bleed: 0.125 };

const WEDDING: Cutting[] = [
  { name: "eucalyptus-top", from: 1, to: 72, box: [0, 0, 420, 290] },
  { name: "eucalyptus-bottom", from: 73, to: 144, box: [330, 760, 750, 1050] },
  { name: "blossom-top", from: 145, to: 147, box: [0, 12, 248, 256] },
  { name: "blossom-bottom", from: 148, to: 150, box: [504, 796, 750, 1040] },
];
const FIGS: Cutting[] = [{ name: "figs", from: 4, to: 33, box: [350, 145, 850, 505] }];
const MARKET: Cutting[] = [
  { name: "awning", from: 1, to: 10, box: [0, 0, 540, 222] },
  { name: "apple", from: 13, to: 16, box: [170, 490, 370, 724] },
];
const BABY: Cutting[] = [
  { name: "stars", from: 1, to: 80, box: [0, 0, 750, 770] },
  { name: "moon-and-clouds", from: 81, to: 83, box: [24, 140, 664, 576] },
  { name: "cloud-bank", from: 84, to: 87, box: [0, 750, 750, 1050] },
];
const WINTER: Cutting[] = [
  { name: "winter-forest", from: 1, to: 79, box: [0, 160, 750, 1050] },
  { name: "snowfall", from: 80, to: 139, box: [0, 20, 750, 768] },
];
const LUCA: Cutting[] = [
  { name: "confetti", from: 1, to: 46, box: [30, 15, 750, 1050] },
  { name: "balloons", from: 47, to: 66, box: [100, 50, 655, 612] },
];

const INK = "#3f5246";

export const DESIGNS: SeedDesign[] = [
  {
    ...CARD, id: "wenu_seed_wedding", name: "Maya & Julian — invitation", tags: ["wedding"],
    pages: (files) => [
      compose(files, "wedding", WEDDING),
      {
        background: "#f7f2e8",
        elements: [
          ...cutOut(files, "wedding", WEDDING.slice(0, 1)),
          text({ text: "The day", font: font("Great Vibes"), size: 84, fill: "#2f4a3c", x: 375, y: 400 }),
          text({ text: "Four o’clock — the ceremony, under the old oak\nFive o’clock — lemonade and lawn games\nSeven o’clock — supper at the long table", font: font("Cormorant Garamond", "400i"), size: 29, fill: "#4b5b50", x: 375, y: 500 }),
          text({ text: "KINDLY REPLY BY 1 MAY", font: font("Josefin Sans"), size: 18, fill: "#57675b", x: 375, y: 760, letterSpacing: 4 }),
        ],
      },
    ],
  },
  { ...CARD, id: "wenu_seed_luca", name: "Luca turns five", tags: ["birthday"], pages: (files) => [compose(files, "luca", LUCA)] },
  {
    id: "wenu_seed_fig", name: "Fig & Vanilla jam label", tags: ["labels"], width: 1200, height: 1200, print: inches(3, 3),
    pages: (files) => [compose(files, "fig", FIGS)],
  },
  {
    id: "wenu_seed_jazz", name: "Late Summer Jazz poster", tags: ["posters"], width: 900, height: 1200, print: inches(18, 24),
    pages: (files) => [compose(files, "jazz", [{ name: "jazz-tiles", from: 1, to: 26, box: [0, 0, 900, 675] }])],
  },
  {
    id: "wenu_seed_lemon", name: "Limonata pouch label", tags: ["labels"], width: 700, height: 1050, print: inches(4, 6),
    pages: (files) => [compose(files, "lemon", [{ name: "lemons", from: 1, to: 10, box: [0, 0, 700, 1050] }])],
  },
  {
    id: "wenu_seed_menu", name: "Supper club menu", tags: ["posters"], width: 550, height: 850, print: inches(5.5, 8.5),
    pages: (files) => [
      compose(files, "menu", []),
      {
        background: "#fbfaf6",
        elements: [
          shape("rect", "Frame", { left: 24, top: 24, width: 502, height: 802, fill: "", stroke: "#1d1d1b", strokeWidth: 1.6 }),
          text({ text: "To drink", font: font("Playfair Display", "700"), size: 48, fill: "#1d1d1b", x: 275, y: 130 }),
          text({ text: "Quince cordial and soda\nA light red from the coast\nMint tea, endless", font: font("Cormorant Garamond", "600"), size: 24, fill: "#1d1d1b", x: 275, y: 220 }),
        ],
      },
    ],
  },
  {
    ...CARD, id: "wenu_seed_open", name: "Open studio day", tags: ["posters"],
    pages: (files) => [compose(files, "open", [
      { name: "table", from: 2, to: 2, box: [0, 640, 750, 1050] },
      { name: "vases", from: 3, to: 34, box: [70, 45, 685, 695] },
    ])],
  },
  {
    id: "wenu_seed_market", name: "Sunday Market story", tags: ["social"], width: 540, height: 960,
    pages: (files) => [
      compose(files, "market", MARKET),
      ...["Warm bread,\nearly", "Flowers\nby the armful"].map((words) => ({
        background: "#f6f0e2",
        elements: [
          ...cutOut(files, "market", MARKET.slice(0, 1)),
          text({ text: words, font: font("Abril Fatface"), size: 72, fill: "#1f6f5c", x: 270, y: 480 }),
        ],
      })),
    ],
  },
  {
    ...CARD, id: "wenu_seed_baby", name: "Baby shower — Elena", tags: ["birthday"],
    pages: (files) => [
      compose(files, "baby", BABY),
      {
        background: "#27375c",
        elements: [
          ...cutOut(files, "baby", BABY),
          text({ text: "bring a story to read", font: font("Sacramento"), size: 74, fill: "#ffffff", x: 375, y: 690 }),
        ],
      },
    ],
  },
  {
    id: "wenu_seed_thanks", name: "Thank you card", tags: ["wedding"], width: 1200, height: 800, print: inches(6, 4),
    pages: (files) => [compose(files, "thanks", [{ name: "dunes", from: 1, to: 9, box: [0, 516, 1200, 800] }])],
  },
  {
    ...CARD, id: "wenu_seed_winter", name: "Winter greetings", tags: ["seasonal"],
    pages: (files) => [
      compose(files, "winter", WINTER),
      {
        background: "#ffffff",
        elements: [
          text({ text: "Come in from the cold", font: font("Playfair Display", "400i"), size: 54, fill: "#23463f", x: 375, y: 480 }),
          text({ text: "SOUP AND A FIRE, 21 DECEMBER FROM FIVE", font: font("Josefin Sans"), size: 21, fill: "#b5523b", x: 375, y: 545, letterSpacing: 3 }),
        ],
      },
    ],
  },
  {
    id: "wenu_seed_date", name: "Save the date post", tags: ["wedding", "social"], width: 1080, height: 1080,
    pages: (files) => [compose(files, "date", [{ name: "sunset-arch", from: 2, to: 38, box: [195, 95, 885, 1000] }])],
  },
  {
    ...CARD, id: "wenu_seed_graduation", name: "Graduation garden party", tags: ["seasonal"],
    pages: (files) => [{
      background: "#f5eadb",
      elements: [
        ...cutOut(files, "date", [{ name: "sunset-arch", from: 2, to: 38, box: [195, 95, 885, 1000] }]).map((record) => ({ ...record, left: 145, top: 70, scaleX: 1 / 3, scaleY: 1 / 3 })),
        text({ text: "Well done, Amelia", font: font("DM Serif Display", "400i"), size: 76, fill: "#54244a", x: 375, y: 790 }),
        text({ text: "A GRADUATION PARTY IN THE GARDEN", font: font("Josefin Sans", "600"), size: 23, fill: "#a8456a", x: 375, y: 860, letterSpacing: 4 }),
        text({ text: "Saturday 28 June, from three until the lanterns go out", font: font("Cormorant Garamond", "600"), size: 27, fill: "#54244a", x: 375, y: 915 }),
      ],
    }],
  },
  {
    id: "wenu_seed_flyer", name: "Market day flyer", tags: ["posters"], width: 1275, height: 1650, print: inches(8.5, 11),
    pages: (files) => {
      // The drawing is taller than the sheet: it fits by its height, under an awning of the sheet's width.
      const scale = 1650 / 960;
      const drawn = compose(files, "market", MARKET, { scale });
      const [awning, ...rest] = drawn.elements;
      const indent = (1275 - 540 * scale) / 2;
      return [{
        ...drawn,
        elements: [{ ...awning!, scaleX: 1275 / awning!.width!, scaleY: 340 / awning!.height! }, ...rest.map((record) => ({ ...record, left: Number(record["left"]) + indent }))],
      }];
    },
  },
  {
    id: "wenu_seed_launch", name: "Jam launch post", tags: ["social"], width: 1200, height: 1200,
    pages: (files) => {
      const art = compose(files, "fig", FIGS, { skip: ["240 G", "made in September"] });
      return [{ ...art, elements: [...art.elements, text({ text: "in the shop from Friday", font: font("DM Serif Display", "400i"), size: 62, fill: "#f6e3cd", x: 600, y: 910 })] }];
    },
  },
  { ...CARD, ...customerCopy(WEDDING, INK) },
  { ...CARD, ...videoInvitation() },
  { ...CARD, ...partyTemplate(LUCA) },
];

export function pagesOf(design: SeedDesign, files: Files): DesignPage[] {
  return design.pages(files).map(({ elements, background, effect, time }, index) => ({
    page_num: index + 1,
    elements: withIds(design.id, index + 1, elements),
    background,
    backgroundImage: null,
    ...(effect && { effect }),
    ...(time && { time }),
  }));
}
