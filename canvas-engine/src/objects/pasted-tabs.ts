import { getEnv } from "../model";

/** In place of a tab character, which would be as narrow as one space. */
export const GAP = "    ";

/**
 * What is pasted from a spreadsheet gets a gap for each tab, as if typed, but none at a line's end: it would push prices out of their column.
 * What was copied from a text stays as it is, or its letters would lose their looks.
 */
export function spacePastedTabs(field: HTMLTextAreaElement): void {
  let start = 0;
  field.addEventListener("beforeinput", () => (start = field.selectionStart));
  // Before anybody else reads it: a long list is laid out once.
  field.addEventListener("input", (event) => {
    const { value, selectionStart: end } = field;
    const pasted = value.slice(start, end);
    const isFromElsewhere = (event as InputEvent).inputType === "insertFromPaste" && pasted !== getEnv().copyPasteData.copiedText;
    // A table's last line may come without its end. A single word keeps its blank.
    const endsLine = /[\t\n]/.test(pasted) && !value.charAt(end).trim();
    const spaced = pasted.replace(endsLine ? /[^\S\n]+$/gm : /[^\S\n]+(?=\n)/g, "").replaceAll("\t", GAP);
    if (isFromElsewhere && spaced !== pasted) field.setRangeText(spaced, start, end, "end");
  }, true);
}
