import { readFileSync } from "node:fs";
import type { ElementRecord } from "@wenucraft/design-format";
import { cutOut } from "./compose";
import { WEDDING } from "./cuttings";
import type { PageSpec, SeedDesign } from "./designs";
import { picture, shape, text } from "./elements";
import type { Files } from "./files";
import { font } from "./fonts";
import { mirrored } from "./placing";

const [NIGHT, CREAM, COPPER, SAGE] = ["#22382f", "#f7f2e8", "#d9a878", "#c3d0c0"];
const DAY = "5eed00000000000000000001";

/**
 * An invitation as a customer of the shop received it: five pages, the second still empty. The app's own checks edit it.
 * Fonts of the shop stay out of packages, so no other example uses these files.
 */
export function customerCopy(): Pick<SeedDesign, "id" | "name" | "tags" | "fromShop" | "bleed" | "pages"> {
  const names = font("Cormorant Garamond", "300i");
  const line = font("Cormorant Garamond", "500i");
  const figures = font("Cormorant Garamond", "500");
  const caps = font("Josefin Sans", "500");
  const middle = { x: 375 };

  return {
    id: "wenu_seed_customer",
    name: "Olivia & Noah — customer copy",
    tags: ["wedding"],
    fromShop: true,
    // Without a bleed's guide the empty page is empty.
    bleed: undefined,
    pages: (files) => [
      { background: NIGHT, elements: [...facingFlowers(files), ...invitation(files)] },
      { background: null, elements: [] },
      directions(files),
      reply(),
      thanks(files),
    ],
  };

  function invitation(files: Files): ElementRecord[] {
    const day = { ...text({ text: "14", font: figures, size: 88, fill: COPPER, ...middle, y: 700 }), id: DAY, perPixelTargetFind: false };
    const couple = text({ text: "Olivia & Noah", font: names, size: 112, fill: CREAM, ...middle, y: 470 });
    return [
      text({ text: "TOGETHER WITH THEIR FAMILIES", font: caps, size: 19, fill: SAGE, ...middle, y: 340, letterSpacing: 5 }),
      { ...couple, styles: { 0: { 7: { fill: COPPER } } } },
      text({ text: "invite you to celebrate their wedding", font: line, size: 32, fill: SAGE, ...middle, y: 540 }),
      text({ text: "SATURDAY", font: caps, size: 22, fill: CREAM, x: 302, y: 681, align: "right", letterSpacing: 5 }),
      day,
      foil(files, day),
      text({ text: "JUNE", font: caps, size: 22, fill: CREAM, x: 448, y: 681, align: "left", letterSpacing: 5 }),
      text({ text: "at four o’clock in the afternoon", font: line, size: 30, fill: SAGE, ...middle, y: 790 }),
    ];
  }

  function directions(files: Files): PageSpec {
    return {
      background: CREAM,
      elements: [
        ...facingFlowers(files),
        text({ text: "How to find us", font: names, size: 88, fill: NIGHT, ...middle, y: 420 }),
        text({ text: "Follow the lane past the mill,", font: line, size: 33, fill: "#4b5b50", ...middle, y: 520 }),
        text({ text: "then the lanterns through the orchard", font: line, size: 33, fill: "#4b5b50", ...middle, y: 562 }),
        text({ text: "THE ORCHARD HOUSE, MILLBROOK", font: caps, size: 20, fill: NIGHT, ...middle, y: 650, letterSpacing: 4 }),
      ],
    };
  }

  function reply(): PageSpec {
    const answer = (y: number, words: string) => [
      shape("ellipse", "Tick", { left: 190, top: y - 22, width: 24, height: 24, rx: 12, ry: 12, fill: "", stroke: COPPER, strokeWidth: 1.6 }),
      text({ text: words, font: line, size: 36, fill: CREAM, x: 240, y, align: "left" }),
    ];
    return {
      background: NIGHT,
      elements: [
        text({ text: "Will you come?", font: names, size: 98, fill: CREAM, ...middle, y: 330 }),
        text({ text: "KINDLY REPLY BY 1 MAY", font: caps, size: 20, fill: COPPER, ...middle, y: 400, letterSpacing: 5 }),
        ...answer(540, "with joy, and dancing shoes"),
        ...answer(610, "with regret, and a toast"),
        shape("rect", "Rule", { left: 190, top: 780, width: 370, height: 1.6, fill: COPPER }),
        text({ text: "YOUR NAMES", font: caps, size: 17, fill: SAGE, ...middle, y: 816, letterSpacing: 5 }),
      ],
    };
  }

  function thanks(files: Files): PageSpec {
    return {
      background: "#f2d6ca",
      elements: [
        ...facingFlowers(files),
        text({ text: "Thank you", font: names, size: 128, fill: NIGHT, ...middle, y: 530 }),
        text({ text: "for a day that we will keep", font: line, size: 34, fill: NIGHT, ...middle, y: 600 }),
      ],
    };
  }
}

const facingFlowers = (files: Files) => cutOut(files, "wedding", WEDDING).map((record) => mirrored(record, 750));

/** A sheet of copper foil that shows only inside the text that holds it; its box is larger than its file. */
function foil(files: Files, holder: ElementRecord): ElementRecord {
  const sheet = picture({
    ref: files.image(readFileSync(new URL("../art/foil.jpg", import.meta.url)), "jpg"), name: "copper-foil.jpg", mime: "image/jpeg",
    width: 800, height: 600, left: 305, top: 610, shown: 140,
  });
  return { ...sheet, clipPath: { ...holder, absolutePositioned: true, inverted: false } };
}
