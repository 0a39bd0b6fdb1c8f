import type { PageDesign } from "@wenucraft/bridge";
import { MARK_ZONE, type PaperSize, PAPER_SIZES, pdfPageInches, planSheet, type SheetPlan, type Size, USUAL_BLEED } from "@wenucraft/design-format";
import type { PdfJob } from "../exporters";

/** All in inches. */
export interface PdfPlan {
  inches: Size;
  bleed: number;
  marks: number;
  paper: PaperSize | null;
  plan: SheetPlan;
  /** How far drawings go on beyond a sheet that they fill: edges are rounded to pixels, and none may stay white. */
  spill: number;
}

const PIXEL = 1 / 96;

/** How the pages stand on their sheets, or a sentence on why they can't. */
export function planPdf(doc: PageDesign, options: PdfJob["options"]): PdfPlan {
  const inches = pdfPageInches(doc);
  const bleed = options.bleed ? Math.max(0, Number(options.bleedInches ?? doc.bleed_value) || USUAL_BLEED) : 0;
  const marks = options.cropMarks ? MARK_ZONE : 0;
  const paper = options.paper ? paperCalled(options.paper) : null;
  const plan = planSheet(inches, paper, { bleed, marks, multiple: options.multiple });
  if (!plan) throw new Error(paper ? doesNotFit(inches, bleed + marks, paper) : "The design has no size.");
  return { inches, bleed, marks, paper, plan, spill: paper || marks > 0 ? 0 : PIXEL };
}

function paperCalled(id: string): PaperSize {
  const paper = PAPER_SIZES.find((size) => size.id === id);
  if (!paper) throw new Error(`Unknown page size "${id}"`);
  return paper;
}

function doesNotFit({ width, height }: Size, margin: number, paper: PaperSize): string {
  const size = (added: number) => `${(width + added).toFixed(2)} × ${(height + added).toFixed(2)} in`;
  const whole = margin > 0 ? ` (${size(2 * margin)} with bleed and marks)` : "";
  return `The design is ${size(0)}${whole}, which does not fit on ${paper.label}. Choose a larger page size, or turn off bleed or trim marks.`;
}
