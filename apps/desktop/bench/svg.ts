/*
 * Holds SVG export to three ratios, with the same card that the PDF measurement uses. The
 * comparisons stand in one list, but each is awaited before the next begins, so the exports don't
 * compete.
 */
import { join } from "node:path";
import { compare, type Figure } from "../../../canvas-engine/bench/parts/measure";
import { exportDesignPdf } from "../src/exports/pdf/export-design-pdf";
import { exportDesignSvg } from "../src/exports/svg/export-design-svg";
import { openStudio } from "../tests/exporting";
import { cardOfAllKinds, FONT } from "./parts/card-of-all-kinds";

const ROUNDS = 21;

export async function bench(): Promise<Figure[]> {
  const studio = await openStudio();
  try {
    const design = await cardOfAllKinds(studio);
    // With an empty list the text keeps its embedded font; naming `FONT` turns it into shapes. Of
    // ten pages nine are further ones, so a ratio of 4.6 means 0.4 for each.
    const write = (pages: number, outlineFonts: string[] = []) =>
      exportDesignSvg({ ...studio, doc: design(pages), outFile: join(studio.folder, "card.svg"), options: {}, outlineFonts });
    const print = () => exportDesignPdf({ ...studio, doc: design(1), outFile: join(studio.folder, "card.pdf"), options: {} });
    return [
      { name: "a page as SVG against its PDF", ratio: await compare(() => write(1), print, ROUNDS), limit: 0.8 },
      { name: "each further page as SVG against one page", ratio: ((await compare(() => write(10), () => write(1), ROUNDS)) - 1) / 9, limit: 0.8 },
      { name: "a page with its text as shapes against one with its font embedded", ratio: await compare(() => write(1, [FONT]), () => write(1), ROUNDS), limit: 1.5 },
    ];
  } finally {
    await studio.close();
  }
}
