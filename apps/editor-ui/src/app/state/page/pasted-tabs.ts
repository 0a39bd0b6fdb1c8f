import { GAP } from "@wenucraft/canvas-engine";

/** What is pasted from a spreadsheet gets a gap for each tab, as if typed. */
export function spacePastedTabs(field: HTMLTextAreaElement): void {
  let start = 0;
  field.addEventListener("beforeinput", () => (start = field.selectionStart));
  // Before anybody else reads it: a long list is laid out once.
  field.addEventListener("input", (event) => {
    const pasted = field.value.slice(start, field.selectionStart);
    if ((event as InputEvent).inputType === "insertFromPaste" && pasted.includes("\t")) field.setRangeText(pasted.replaceAll("\t", GAP), start, field.selectionStart, "end");
  }, true);
}
