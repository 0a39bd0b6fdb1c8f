/** A size to start a design from. */
export interface SizePreset {
  /** The heading it is listed under. */
  group: string;
  /**
   * The measures in this text are written by hand, apart from w and h, so a change to one needs
   * the same change in the other. The search looks through this text and the group, not through
   * the numbers.
   */
  label: string;
  /**
   * Counted in the preset's unit, so inches may be fractions: 2.5 in at 300 dpi become 750 pixels.
   */
  w: number;
  h: number;
  /**
   * Inches are multiplied by the resolution to get pixels; px sizes are taken as they are.
   */
  unit: "in" | "px";
  /** The print resolution that choosing it sets. */
  dpi?: number;
  /**
   * Left out for anything that isn't a film. It also tells apart presets of equal size, such as
   * the two stories of 1080 × 1920 px.
   */
  video?: true;
}

/**
 * The keys are the headings, and the order here is the order on screen. The very first entry is
 * also the size that a new form starts with. Headings should not be whole numbers, since
 * JavaScript lists such keys before the others. Large prints bring their own resolution: a 24 × 36
 * in poster at 150 dpi has 3600 × 5400 pixels.
 */
const GROUPS: Record<string, Omit<SizePreset, "group">[]> = {
  Party: [
    { label: "Invitation 5 × 7 in", w: 5, h: 7, unit: "in" },
    { label: "Invitation, landscape 7 × 5 in", w: 7, h: 5, unit: "in" },
    { label: "Ticket invitation 2.5 × 6 in", w: 2.5, h: 6, unit: "in" },
    { label: "Banner pennant 5.2 × 7 in", w: 5.2, h: 7, unit: "in" },
    { label: "Cake topper 8.5 × 11 in", w: 8.5, h: 11, unit: "in" },
    { label: "Chip bag 11 × 8.5 in", w: 11, h: 8.5, unit: "in" },
    { label: "Juice pouch label 3.5 × 5.25 in", w: 3.5, h: 5.25, unit: "in" },
    { label: "Candy bar wrapper 5.25 × 5.65 in", w: 5.25, h: 5.65, unit: "in" },
    { label: "Treat bar wrapper 5.5 × 8.5 in", w: 5.5, h: 8.5, unit: "in" },
    { label: "Cotton candy label 4 × 4 in", w: 4, h: 4, unit: "in" },
    { label: "Bottle label 8.5 × 2 in", w: 8.5, h: 2, unit: "in" },
    { label: "Gift bag 6 × 8 in", w: 6, h: 8, unit: "in" },
    { label: "Gable box 6 × 4 in", w: 6, h: 4, unit: "in" },
    { label: "Favour tag 2 × 3 in", w: 2, h: 3, unit: "in" },
    { label: "Circle sticker 5 × 5 in", w: 5, h: 5, unit: "in" },
    { label: "Welcome sign 16 × 20 in", w: 16, h: 20, unit: "in" },
    { label: "Backdrop 80 × 60 in", w: 80, h: 60, unit: "in", dpi: 150 },
  ],
  "Cards & paper": [
    { label: "Card 5 × 7 in", w: 5, h: 7, unit: "in" },
    { label: "Folded card 4.25 × 5.5 in", w: 4.25, h: 5.5, unit: "in" },
    { label: "Thank you card 4 × 6 in", w: 4, h: 6, unit: "in" },
    { label: "Square card 6 × 6 in", w: 6, h: 6, unit: "in" },
    { label: "Business card 3.5 × 2 in", w: 3.5, h: 2, unit: "in" },
    { label: "Half letter 5.5 × 8.5 in", w: 5.5, h: 8.5, unit: "in" },
    { label: "Letter 8.5 × 11 in", w: 8.5, h: 11, unit: "in" },
    { label: "Letter, landscape 11 × 8.5 in", w: 11, h: 8.5, unit: "in" },
    { label: "A6 4.13 × 5.83 in", w: 4.13, h: 5.83, unit: "in" },
    { label: "A5 5.83 × 8.27 in", w: 5.83, h: 8.27, unit: "in" },
    { label: "A4 8.27 × 11.69 in", w: 8.27, h: 11.69, unit: "in" },
  ],
  "Shirts & products": [
    { label: "Shirt design 8.5 × 11 in", w: 8.5, h: 11, unit: "in" },
    { label: "Shirt print 12 × 16 in", w: 12, h: 16, unit: "in" },
    { label: "Print file 4500 × 5400 px", w: 4500, h: 5400, unit: "px" },
    { label: "Pocket print 4 × 4 in", w: 4, h: 4, unit: "in" },
    { label: "Mug wrap 2700 × 1119 px", w: 2700, h: 1119, unit: "px" },
    { label: "Tote bag 15 × 15 in", w: 15, h: 15, unit: "in" },
    { label: "Face mask 1189 × 814 px", w: 1189, h: 814, unit: "px" },
    { label: "Sticker sheet 8.5 × 11 in", w: 8.5, h: 11, unit: "in" },
  ],
  "Wall art": [
    { label: "Print 8 × 10 in", w: 8, h: 10, unit: "in" },
    { label: "Print 11 × 14 in", w: 11, h: 14, unit: "in" },
    { label: "Print 12 × 18 in", w: 12, h: 18, unit: "in" },
    { label: "Print 16 × 20 in", w: 16, h: 20, unit: "in" },
    { label: "Poster 18 × 24 in", w: 18, h: 24, unit: "in" },
    { label: "Poster 24 × 36 in", w: 24, h: 36, unit: "in", dpi: 150 },
    { label: "A3 11.69 × 16.54 in", w: 11.69, h: 16.54, unit: "in" },
  ],
  "Social & marketing": [
    { label: "Square post 1080 × 1080 px", w: 1080, h: 1080, unit: "px" },
    { label: "Portrait post 1080 × 1350 px", w: 1080, h: 1350, unit: "px" },
    { label: "Story 1080 × 1920 px", w: 1080, h: 1920, unit: "px" },
    { label: "Pin 1000 × 1500 px", w: 1000, h: 1500, unit: "px" },
    { label: "Shared post 1200 × 630 px", w: 1200, h: 630, unit: "px" },
    { label: "Thumbnail 1280 × 720 px", w: 1280, h: 720, unit: "px" },
    { label: "Profile banner 1584 × 396 px", w: 1584, h: 396, unit: "px" },
    { label: "Slide 1920 × 1080 px", w: 1920, h: 1080, unit: "px" },
  ],
  Video: [
    { label: "Story 1080 × 1920", w: 1080, h: 1920, unit: "px", video: true },
    { label: "Square 1080 × 1080", w: 1080, h: 1080, unit: "px", video: true },
    { label: "Landscape 1920 × 1080", w: 1920, h: 1080, unit: "px", video: true },
  ],
};

/**
 * A preset is known by its position in this flat list: the 5 × 7 in invitation is 0, and the card
 * of the same size, after the 17 party entries, is 17. Presets of one group must stay next to each
 * other, because presetGroups starts a new heading whenever the group's name differs from the one
 * before.
 */
export const PRESETS: readonly SizePreset[] = Object.entries(GROUPS).flatMap(([group, presets]) => presets.map((preset) => ({ group, ...preset })));
