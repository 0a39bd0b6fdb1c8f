import { PAPER_SIZES, type PaperSize, planSheet, type SheetOptions, type SheetPlan, type Size } from "@wenucraft/design-format";

/** One copy of a design: its trimmed size and the room around it, in inches. */
export interface Copy extends Pick<SheetOptions, "bleed" | "marks"> {
  inches: Size;
}

const plan = (copy: Copy, paper: PaperSize, multiple = false): SheetPlan | null => planSheet(copy.inches, paper, { ...copy, multiple });

/** The papers that hold the copy. */
export const papersFor = (copy: Copy): PaperSize[] => PAPER_SIZES.filter((paper) => plan(copy, paper));

export const copiesOn = (copy: Copy, paper: PaperSize): number => plan(copy, paper, true)?.centres.length ?? 0;

export function describeSheet(copy: Copy, paper: PaperSize, multiple: boolean): string {
  const sheet = plan(copy, paper, multiple);
  if (!sheet) return "The design does not fit on this page size.";
  const turned = sheet.rotated ? ", turned a quarter turn" : "";
  if (multiple) return `${sheet.columns} × ${sheet.rows} = ${sheet.centres.length} per sheet${turned}, centred with even gaps`;
  const most = copiesOn(copy, paper);
  return `One per sheet, centred${turned}${most > 1 ? ` — up to ${most} fit` : ""}`;
}

const TOLERANCE = 1e-6;
/** The corners of a Letter sheet carry the machine's registration marks. */
const CUT_FROM_LETTER: Size = { width: 7.55, height: 9.94 };
const CUT_AT_MOST: Size = { width: 11.7, height: 16.5 };

export function describePrintThenCut(inches: Size): string {
  const size = `${inches.width.toFixed(2)} × ${inches.height.toFixed(2)} in`;
  if (fits(inches, CUT_FROM_LETTER)) return `${size} — fits a sheet of Letter.`;
  if (fits(inches, CUT_AT_MOST)) return `${size} — too big for Letter (7.55 × 9.94 in printable); needs larger paper.`;
  return `${size} — larger than a Cricut can Print then Cut (11.7 × 16.5 in at most).`;
}

/** Upright or turned. */
function fits({ width, height }: Size, area: Size): boolean {
  const within = (w: number, h: number) => w <= area.width + TOLERANCE && h <= area.height + TOLERANCE;
  return within(width, height) || within(height, width);
}
