import { getEnv } from "../model";

/** In place of a tab character, which would be as narrow as one space. */
export const GAP = "    ";

/** How slides and PDFs end a line or a page. Seen as a space on the page, it would be missing in files. */
const OTHER_LINE_ENDS = /[\v\f\u0085\u2028\u2029]/g;

/** Where a word might be parted. No line ends there, but spaced letters would leave a gap. */
const SOFT_HYPHENS = /\u00ad/g;

/**
 * What is pasted from a spreadsheet gets a gap for each tab, as if typed, but none at a line's end: it would push prices out of their column.
 * What was copied from a text stays as it is, or its letters would lose their looks.
 */
export function tidyPastedText(field: HTMLTextAreaElement): void {
  let start = 0;
  let replaced = "";
  field.addEventListener("beforeinput", () => {
    start = field.selectionStart;
    replaced = field.value.slice(start, field.selectionEnd);
  });
  // Before anybody else reads it: a long list is laid out once.
  field.addEventListener("input", (event) => {
    const { value, selectionStart: end } = field;
    const pasted = value.slice(start, end);
    if ((event as InputEvent).inputType !== "insertFromPaste" || pasted === getEnv().copyPasteData.copiedText) return;
    const written = pasted.replace(SOFT_HYPHENS, "").replace(OTHER_LINE_ENDS, "\n");
    // A table's last line may come without its end. A single word keeps its blank.
    const endsLine = /[\t\n]/.test(written) && !value.charAt(end).trim();
    const lines = written.replace(endsLine ? /[^\S\n]+$/gm : /[^\S\n]+(?=\n)/g, "").replaceAll("\t", GAP);
    // A single cell comes with a line's end. In place of a price, the empty line would lie over the text below, and take what is meant for that.
    const tidy = replaced && !replaced.includes("\n") ? lines.replace(/^(.+)\n$/, "$1") : lines;
    if (tidy !== pasted) field.setRangeText(tidy, start, end, "end");
  }, true);
}
