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
