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
    const pasted = field.value.slice(start, field.selectionStart);
    const isFromElsewhere = (event as InputEvent).inputType === "insertFromPaste" && pasted !== getEnv().copyPasteData.copiedText;
    const spaced = pasted.replace(/[^\S\n]+(?=\n)/g, "").replaceAll("\t", GAP);
    if (isFromElsewhere && spaced !== pasted) field.setRangeText(spaced, start, field.selectionStart, "end");
  }, true);
}
