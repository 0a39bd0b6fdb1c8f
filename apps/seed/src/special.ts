/** Three designs that the app's own checks rely on: their names, sizes and contents stay as they are. */
import { readFileSync } from "node:fs";
import type { ElementRecord } from "@wenucraft/design-format";
import { type Cutting, cutOut } from "./compose";
import type { SeedDesign } from "./designs";
import { picture, shape, text } from "./elements";
import type { Files } from "./files";
import { font } from "./fonts";

/**
 * Whoever uses one of these adds the width and height. The coordinates below expect a card 750
 * wide, as most texts are centred on x 375.
 */
type Special = Omit<SeedDesign, "width" | "height">;

/**
 * A fixed id for the day in the invitation. `withIds` spreads the record after its own `id`, so
 * this one wins, while `zunElementId` is still the hashed one.
 */
const DAY = "5eed00000000000000000001";

/** An invitation as a customer of the shop received it: five pages, the second still empty. */
export function customerCopy(cuttings: Cutting[], ink: string): Special {
  const names = font("Great Vibes");
  const line = font("Cormorant Garamond", "600i");
  const caps = font("Josefin Sans");
  // `bleed` is written out as undefined so that it overrides a value spread in before it; without
  // the key, that value would stand.
  return {
    id: "wenu_seed_customer",
    name: "Olivia & Noah — customer copy",
    tags: ["wedding"],
    fromShop: true,
    // Printed with the usual bleed, but without its guide on the board: the empty page has to be empty.
    bleed: undefined,
    // The second page has neither background nor elements, and it still counts: the pages after it
    // are numbered 3 to 5.
    pages: (files) => [
      { background: "#f7f2e8", elements: [...cutOut(files, "wedding", cuttings), ...invitation(files)] },
      { background: null, elements: [] },
      {
        background: "#f7f2e8",
        elements: [
          text({ text: "How to find us", font: names, size: 84, fill: "#2f4a3c", x: 375, y: 330 }),
          text({ text: "Follow the lane past the mill, then the lanterns", font: line, size: 29, fill: ink, x: 375, y: 430 }),
          text({ text: "THE ORCHARD HOUSE, MILLBROOK", font: caps, size: 18, fill: ink, x: 375, y: 500, letterSpacing: 3.4 }),
        ],
      },
      {
        background: "#2f4a3c",
        elements: [
          text({ text: "Will you come?", font: names, size: 92, fill: "#f7f2e8", x: 375, y: 420 }),
          text({ text: "with joy  ·  with regret", font: line, size: 34, fill: "#e9d9c0", x: 375, y: 520 }),
          shape("rect", "Rule", { left: 200, top: 640, width: 350, height: 1.6, fill: "#b07f4f" }),
        ],
      },
      { background: "#f2c9bd", elements: [text({ text: "Thank you", font: names, size: 120, fill: "#7a2f36", x: 375, y: 540 })] },
    ],
  };

  // Sits inside `customerCopy` to share its fonts and ink. As a function declaration it can be
  // used above the place where it stands.
  function invitation(files: Files): ElementRecord[] {
    // Made before the list because it is needed twice: as an element of its own and as the outline
    // of the foil. The fields after the spread replace what `text` has set, here
    // `perPixelTargetFind`.
    const day = { ...text({ text: "14", font: font("Cormorant Garamond", "600"), size: 84, fill: "#b07f4f", x: 375, y: 698 }), id: DAY, perPixelTargetFind: false };
    // The styles in the list below go by line and character, both from 0: character 7 of "Olivia &
    // Noah" is the "&". Other names need another number.
    const couple = text({ text: "Olivia & Noah", font: names, size: 102, fill: "#2f4a3c", x: 375, y: 466 });
    return [
      text({ text: "TOGETHER WITH THEIR FAMILIES", font: caps, size: 18, fill: ink, x: 375, y: 322, letterSpacing: 5 }),
      { ...couple, styles: { 0: { 7: { fill: "#b07f4f" } } } },
      text({ text: "invite you to celebrate their wedding", font: line, size: 31, fill: ink, x: 375, y: 538 }),
      text({ text: "SATURDAY", font: caps, size: 22, fill: ink, x: 225, y: 679, letterSpacing: 5 }),
      day,
      foil(files, day),
      text({ text: "JUNE", font: caps, size: 22, fill: ink, x: 525, y: 679, letterSpacing: 5 }),
      text({ text: "at four o’clock in the afternoon", font: line, size: 29, fill: ink, x: 375, y: 788 }),
    ];
  }
}

/** A sheet of copper foil that shows only inside the text that holds it. */
function foil(files: Files, holder: ElementRecord): ElementRecord {
  // Drawn in code, so no file has to be read. The gradient runs from corner to corner, and the
  // same bytes give the same asset name each time.
  const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="400" height="300"><defs><linearGradient id="f" x2="1" y2="1"><stop stop-color="#8f5a2b"/><stop offset=".35" stop-color="#e6b980"/><stop offset=".6" stop-color="#b07f4f"/><stop offset="1" stop-color="#f2d3a6"/></linearGradient></defs><rect width="400" height="300" fill="url(#f)"/></svg>';
  // Shown 130 wide, the sheet is scaled by 0.325 to a height of 97.5. It covers 310 to 440 across
  // and 610 to 707.5 down, centred on 375 and reaching below the number's baseline at 698. If the
  // day is moved or enlarged, the sheet has to follow.
  const sheet = picture({ ref: files.image(Buffer.from(svg), "svg"), name: "copper-foil.svg", mime: "image/svg+xml", width: 400, height: 300, left: 310, top: 610, shown: 130 });
  // The outline is a copy of the text in page coordinates, not in those of the sheet, which is why
  // the day's position can be taken over unchanged. A later change to either record does not reach
  // the other.
  return { ...sheet, clipPath: { ...holder, absolutePositioned: true, inverted: false } };
}

/**
 * The cuttings come from the caller and are taken out of the "luca" drawing, so their ranges have
 * to match that one.
 */
export function partyTemplate(cuttings: Cutting[]): Special {
  return {
    id: "wenu_seed_kivu",
    name: "KIVU DOLLS BIRTHDAY template",
    tags: ["birthday"],
    // The panel stands after the balloons and before the texts: it covers the first and carries
    // the others. From 70 to 680 it is centred on 375, like the words.
    pages: (files) => [{
      background: "#f2c9bd",
      elements: [
        ...cutOut(files, "luca", cuttings),
        shape("rect", "Panel", { left: 70, top: 610, width: 610, height: 340, rx: 34, ry: 34, fill: "#fff7e3" }),
        text({ text: "Kivu is 6", font: font("Fredoka", "700"), size: 128, fill: "#c56257", x: 375, y: 748 }),
        text({ text: "bring your favourite doll", font: font("Sacramento"), size: 54, fill: "#7a2f36", x: 375, y: 820 }),
        text({ text: "SATURDAY 4 APRIL · 3 PM", font: font("Josefin Sans", "700"), size: 26, fill: "#2f7fb8", x: 375, y: 888, letterSpacing: 3 }),
      ],
    }],
  };
}

/**
 * The fixtures are read only when `pages` or `music` is called, so a missing file shows up while
 * packaging, not when the design is listed.
 */
export function videoInvitation(): Special {
  return {
    id: "wenu_seed_video",
    name: "Video Invitation — garden party",
    tags: ["social"],
    video: true,
    // `image` only hashes and stores bytes, so it serves for sound as well; the asset gets its
    // path under `assets/images` with the extension m4a.
    music: (files) => ({ url: files.image(fixture("music.m4a"), "m4a"), name: "Garden evening", mime_type: "audio/mp4", total_time: 6 }),
    // The clip is an image record with `videoSrc` added, which holds the reference to the film.
    // Shown 600 wide from its 360, it fills 75 to 675 and ends at 720, above the words. `effect`
    // and `time` are handed on by `pagesOf`.
    pages: (files) => [
      {
        background: "#7a2f36",
        effect: "effect1",
        time: 3,
        elements: [
          {
            ...picture({ ref: "", name: "clip.mp4", mime: "video/mp4", width: 360, height: 360, left: 75, top: 120, shown: 600 }),
            videoSrc: files.image(fixture("clip.mp4"), "mp4"),
          },
          {
            ...text({ text: "Come outside", font: font("DM Serif Display", "400i"), size: 92, fill: "#fdeedd", x: 375, y: 850 }),
            zunAnimationType: "rise",
            zunAnimationOption: { startTime: 0.2, duration: 1, easing: "power1.out", splitText: false },
          },
        ],
      },
      {
        background: "#2d6db0",
        effect: "effect2",
        time: 2,
        elements: [text({ text: "Friday, at dusk", font: font("DM Serif Display"), size: 72, fill: "#fff6d5", x: 375, y: 540 })],
      },
    ],
  };
}

/**
 * Resolved from this module's own place, so the folder in which the command is started does not
 * matter.
 */
const fixture = (name: string) => readFileSync(new URL(`../../desktop/fixtures/video/${name}`, import.meta.url));
