/** The example designs: a small studio's work for parties, markets and kitchens. */
import type { DesignPage, ElementRecord, PrintSize } from "@wenucraft/design-format";
import { compose, cutOut } from "./compose";
import { customerCopy } from "./customer-copy";
import { BALLOONS, CLOUDS, FIGS, FOREST, MARKET, MOON, SNOW, STARS, SUNSET, WEDDING } from "./cuttings";
import { shape, text, withIds } from "./elements";
import type { Files } from "./files";
import { font } from "./fonts";
import { babyDetails, drinks, stalls, weddingDay, winterEvening } from "./further-pages";
import { intoBleed, placed } from "./placing";
import { videoInvitation } from "./video-invitation";

/**
 * `id` goes into the hash behind every element id, so renaming a design changes the ids of its
 * elements too. `pages` and `music` are functions because each packaging hands them a fresh
 * `Files` to fill.
 */
export interface SeedDesign {
  id: string;
  name: string;
  tags: string[];
  width: number;
  height: number;
  /**
   * Its presence alone makes `pagesOf` stretch what touches an edge; `bleed` only adds the bleed
   * fields to the document. Width and height need the proportions of the print size, since pixels
   * per inch are worked out from the width.
   */
  print?: PrintSize;
  /** Inches on each side. */
  bleed?: number;
  /** Bought in the shop: its fonts may not be passed on. */
  fromShop?: boolean;
  video?: boolean;
  pages: (files: Files) => PageSpec[];
  music?: (files: Files) => Record<string, unknown>;
}

/**
 * A page before it has a number or element ids; `pagesOf` adds both. An `effect` or `time` that is
 * missing, empty or zero is left out of the finished page.
 */
export interface PageSpec {
  elements: ElementRecord[];
  background: string | null;
  effect?: string;
  time?: number;
}

const inches = (width: number, height: number): PrintSize => ({ width, height, unit: "in" });
/** Inches that print shops ask for on each side. */
const BLEED = 0.125;
/**
 * Spread first in a design, so that fields written after it win. Both sides give 150 pixels to the
 * inch: 750 / 5 and 1050 / 7.
 */
const CARD = { width: 750, height: 1050, print: inches(5, 7), bleed: BLEED };

/**
 * `seed` imports this list from its end, so the first design here is the last one in and heads the
 * app's list.
 */
export const DESIGNS: SeedDesign[] = [
  {
    ...CARD, id: "wenu_seed_wedding", name: "Maya & Julian — invitation", tags: ["wedding"],
    pages: (files) => [compose(files, "wedding", WEDDING), weddingDay(files)],
  },
  { ...CARD, id: "wenu_seed_luca", name: "Luca turns five", tags: ["birthday"], pages: (files) => [compose(files, "luca", BALLOONS)] },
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
    // With no cuttings, nothing of this drawing becomes a picture.
    pages: (files) => [compose(files, "menu", []), drinks()],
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
    // `stalls` returns two pages, hence the spread: three in all. There is no print size, so their
    // elements skip `intoBleed`.
    pages: (files) => [compose(files, "market", MARKET), ...stalls(files)],
  },
  {
    ...CARD, id: "wenu_seed_baby", name: "Baby shower — Elena", tags: ["birthday"],
    pages: (files) => [compose(files, "baby", [...STARS, ...MOON, ...CLOUDS]), babyDetails(files)],
  },
  {
    id: "wenu_seed_thanks", name: "Thank you card", tags: ["wedding"], width: 1200, height: 800, print: inches(6, 4),
    pages: (files) => [compose(files, "thanks", [{ name: "dunes", from: 1, to: 9, box: [0, 516, 1200, 800] }])],
  },
  {
    ...CARD, id: "wenu_seed_winter", name: "Winter greetings", tags: ["seasonal"],
    pages: (files) => [compose(files, "winter", [...FOREST, ...SNOW]), winterEvening(files)],
  },
  {
    id: "wenu_seed_date", name: "Save the date post", tags: ["wedding", "social"], width: 1080, height: 1080,
    pages: (files) => [compose(files, "date", SUNSET)],
  },
  {
    ...CARD, id: "wenu_seed_graduation", name: "Graduation garden party", tags: ["seasonal"],
    // The arch was drawn for a page 1080 wide. At two thirds and moved by 15, its box from 195 to
    // 885 lands on 145 to 605, centred on 375; its foot comes to about 674, clear of the headline
    // that begins near 723.
    pages: (files) => [{
      background: "#f5eadb",
      elements: [
        ...cutOut(files, "date", SUNSET).map((record) => placed(record, { by: 2 / 3, dx: 15, dy: 7 })),
        text({ text: "Well done, Amelia", font: font("DM Serif Display", "400i"), size: 76, fill: "#54244a", x: 375, y: 790 }),
        text({ text: "A GRADUATION PARTY IN THE GARDEN", font: font("Josefin Sans", "600"), size: 23, fill: "#a8456a", x: 375, y: 860, letterSpacing: 4 }),
        text({ text: "28 June, from three until the lanterns go out", font: font("Cormorant Garamond", "600"), size: 27, fill: "#54244a", x: 375, y: 915 }),
      ],
    }],
  },
  {
    id: "wenu_seed_flyer", name: "Market day flyer", tags: ["posters"], width: 1275, height: 1650, print: inches(8.5, 11),
    pages: (files) => {
      // The drawing is taller than the sheet: it fits by its height, under an awning of the sheet's width.
      const by = 1650 / 960;
      // The awning is split off because it is stretched unevenly, while the rest keeps its
      // proportions.
      const { background, elements: [awning, ...rest] } = compose(files, "market", MARKET);
      // Width and height get separate scales, so the awning spans the full 1275 and hangs 340 deep
      // whatever the size of its picture. Its left and top stay as composed.
      const wide = { ...awning!, scaleX: 1275 / awning!.width!, scaleY: 340 / awning!.height! };
      // At 1650 / 960 the drawing is about 928 wide, so `dx` comes to about 173 and centres it on
      // the sheet. The awning goes back in first, beneath everything else.
      return [{ background, elements: [wide, ...rest.map((record) => placed(record, { by, dx: (1275 - 540 * by) / 2 }))] }];
    },
  },
  {
    id: "wenu_seed_launch", name: "Jam launch post", tags: ["social"], width: 1200, height: 1200,
    // At 1.7 the box of the figs, 350 to 850, becomes 595 to 1445; less 420 that is 175 to 1025,
    // centred on 600. Its lower edge ends at 718.5, above the headline.
    pages: (files) => [{
      background: "#4a2440",
      elements: [
        ...cutOut(files, "fig", FIGS).map((record) => placed(record, { by: 1.7, dx: -420, dy: -140 })),
        text({ text: "Fig season", font: font("DM Serif Display"), size: 200, fill: "#f6e3cd", x: 600, y: 920 }),
        text({ text: "the new jam is in the shop from Friday", font: font("DM Serif Display", "400i"), size: 54, fill: "#d9a86c", x: 600, y: 1010 }),
      ],
    }],
  },
  { ...CARD, ...customerCopy() },
  { ...CARD, ...videoInvitation() },
  {
    // The app's own checks count its fonts: three.
    ...CARD, id: "wenu_seed_kivu", name: "KIVU DOLLS BIRTHDAY template", tags: ["birthday"],
    // Each of the three texts names a font of its own, so another family or weight here changes
    // that count. The panel follows the balloons to cover them where the words stand.
    pages: (files) => [{
      background: "#f2c9bd",
      elements: [
        ...cutOut(files, "luca", BALLOONS),
        shape("rect", "Panel", { left: 70, top: 610, width: 610, height: 340, rx: 34, ry: 34, fill: "#fff7e3" }),
        text({ text: "Kivu is 6", font: font("Fredoka", "700"), size: 128, fill: "#c56257", x: 375, y: 748 }),
        text({ text: "bring your favourite doll", font: font("Sacramento"), size: 54, fill: "#7a2f36", x: 375, y: 820 }),
        text({ text: "SATURDAY 4 APRIL · 3 PM", font: font("Josefin Sans", "700"), size: 26, fill: "#2f7fb8", x: 375, y: 888, letterSpacing: 3 }),
      ],
    }],
  },
];

/**
 * Runs the design's page functions, which also puts their pictures into `files`, and so has to
 * come before the assets are packed. Ids are given last, from design, page number and position:
 * inserting or reordering elements changes the ids of those that shift. The bleed is turned from
 * inches into page pixels: a card gets 0.125 * 750 / 5 = 18.75, the jazz poster 0.125 * 900 / 18 =
 * 6.25.
 */
export function pagesOf(design: SeedDesign, files: Files): DesignPage[] {
  return design.pages(files).map(({ elements, background, effect, time }, index) => ({
    page_num: index + 1,
    elements: withIds(design.id, index + 1, design.print ? elements.map((record) => intoBleed(record, design, (BLEED * design.width) / design.print!.width)) : elements),
    background,
    backgroundImage: null,
    ...(effect && { effect }),
    ...(time && { time }),
  }));
}
