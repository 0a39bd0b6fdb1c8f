import type { Size } from "./document";

/** The largest picture that a Cricut prints and then cuts on a Letter sheet, in inches: registration marks take the rest. */
export const PRINT_CUT_LETTER: Size = { width: 7.55, height: 9.94 };
/** The largest one on any sheet. */
export const PRINT_CUT_MAX: Size = { width: 11.7, height: 16.5 };

export interface PrintCutFit {
  fits: boolean;
  paper: string | null;
  /** What a person should know, if anything. */
  note: string | null;
}

/** Whether a print size suits Print then Cut; null for a design without one. */
export function printCutFit(inches: Size | null): PrintCutFit | null {
  if (!inches) return null;
  if (fitsIn(inches, PRINT_CUT_LETTER)) return { fits: true, paper: "Letter", note: null };
  const size = `At ${inText(inches)} this is`;
  if (fitsIn(inches, PRINT_CUT_MAX)) {
    const rest = "the rest of the sheet holding the machine's registration marks";
    return { fits: true, paper: "larger paper", note: `${size} past what fits on Letter (${plain(PRINT_CUT_LETTER)} in, ${rest}). Print it on larger paper.` };
  }
  return { fits: false, paper: null, note: `${size} larger than a Cricut can Print then Cut (${plain(PRINT_CUT_MAX)} in at most).` };
}

/** The same, in the few words that a menu has room for. */
export function describePrintThenCut(inches: Size): string {
  const size = inText(inches);
  if (fitsIn(inches, PRINT_CUT_LETTER)) return `${size} — fits a sheet of Letter.`;
  if (fitsIn(inches, PRINT_CUT_MAX)) return `${size} — too big for Letter (${plain(PRINT_CUT_LETTER)} in printable); needs larger paper.`;
  return `${size} — larger than a Cricut can Print then Cut (${plain(PRINT_CUT_MAX)} in at most).`;
}

const inText = ({ width, height }: Size) => `${width.toFixed(2)} × ${height.toFixed(2)} in`;
const plain = ({ width, height }: Size) => `${width} × ${height}`;

const TOLERANCE = 1e-6;

/** Upright or turned. */
function fitsIn({ width, height }: Size, area: Size): boolean {
  const within = (w: number, h: number) => w <= area.width + TOLERANCE && h <= area.height + TOLERANCE;
  return within(width, height) || within(height, width);
}
