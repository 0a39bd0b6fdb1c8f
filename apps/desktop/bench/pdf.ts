/*
 * Measures PDF export by ratios: further pages against the first, file sizes, bleed, and another
 * program where it is installed. The measurements run one after another on one studio, and those
 * of whole cards write to the same file, so they must not overlap. The studio is closed after the
 * last, or when one throws.
 */
import { execFileSync } from "node:child_process";
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { compare, type Figure } from "../../../canvas-engine/bench/parts/measure";
import { exportDesignPdf } from "../src/exports/pdf/export-design-pdf";
import { openAhead, windowSizeFor, withRenderWindow } from "../src/exports/render-window";
import { type ExportStudio, openStudio } from "../tests/exporting";
import { cardOfAllKinds } from "./parts/card-of-all-kinds";

const ROUNDS = 7;

export async function bench(): Promise<Figure[]> {
  const studio = await openStudio();
  try {
    const design = await cardOfAllKinds(studio);
    const write = (pages: number) => exportDesignPdf({ ...studio, doc: design(pages), outFile: join(studio.folder, "card.pdf"), options: {} });

    // Ten pages are one and nine further ones, so (ratio − 1) / 9 is the cost of a further page: a
    // ratio of 5.5 gives 0.5.
    const tenfold = await compare(() => write(10), () => write(1), ROUNDS);
    // Written once more for their sizes, since the comparison answers with a ratio alone.
    const [ten, one] = [await write(10), await write(1)];
    return [
      { name: "each further page of a PDF against a PDF of one page", ratio: (tenfold - 1) / 9, limit: 0.8 },
      { name: "size of a PDF with one picture on ten pages against one page", ratio: ten.bytes / one.bytes, limit: 1.5 },
      { name: "a page that a photo fills, with bleed, against the same without", ratio: await withBleed(studio, design(1)), limit: 1.5 },
      ...(await besideInkscape(studio, design(1), () => write(1))),
    ];
  } finally {
    await studio.close();
  }
}

function withBleed(studio: ExportStudio, doc: PageDesign): Promise<number> {
  // Leaves the photo alone on the page, at 1050 × 700. It reaches from −275 to 775, so its middle
  // lies at 250 and it stands out over the left edge, where bleed has something to show.
  const elements = doc.pages[0]!.elements.filter(({ type }) => type === "image").map((photo) => ({ ...photo, left: -275, top: 0, scaleX: 0.875, scaleY: 0.875 }));
  const filled = { ...doc, pages: [{ ...doc.pages[0]!, elements }] };
  const write = (bleed: boolean) => exportDesignPdf({ ...studio, doc: filled, outFile: join(studio.folder, "filled.pdf"), options: { bleed } });
  return compare(() => write(true), () => write(false), ROUNDS);
}

/** The same page's SVG, turned into a PDF by a program that people would use without this app. */
async function besideInkscape(studio: ExportStudio, doc: PageDesign, write: () => Promise<unknown>): Promise<Figure[]> {
  // Blocks until the program has ended and throws when it is missing or fails.
  const inkscape = (...args: string[]) => execFileSync("inkscape", args, { stdio: "ignore" });
  try {
    inkscape("--version");
  } catch {
    // Without Inkscape the figure is left out, and the other figures still count.
    return [];
  }
  // The page has to be drawn first: `toSVG` is given just a size and works on what the window
  // holds.
  const svg = await withRenderWindow(studio, windowSizeFor(doc), async (render) => {
    await render.drawPage(doc, 0);
    return render.call("toSVG", [{ width: "5in", height: "7in" }]);
  });
  const file = join(studio.folder, "card.svg");
  // Another program can't follow the app's own scheme, so the addresses become plain paths into
  // the studio's folder.
  writeFileSync(file, svg.replaceAll("wenu://vault", studio.folder));
  const ratio = await compare(write, () => inkscape(file, "--export-type=pdf", `--export-filename=${join(studio.folder, "other.pdf")}`), ROUNDS, async () => {
    // As while a person chooses the file.
    openAhead(studio);
    // `openAhead` isn't awaited; the pause gives what it started time to get ready.
    await new Promise((done) => setTimeout(done, 700));
  });
  return [{ name: "a PDF of one page against Inkscape", ratio, limit: 1 }];
}
