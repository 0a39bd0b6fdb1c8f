import { GAP } from "@wenucraft/canvas-engine";

/** Puts what comes from a spreadsheet into a text, with a gap for each tab. */
export function pasteTable(field: HTMLTextAreaElement, table: string): void {
  const text = table.replaceAll("\t", GAP).replaceAll("\r\n", "\n");
  const last = [...text].at(-1)!;
  // At once: the browser would insert it line by line, and the text be laid out anew each time. What it inserts itself, it brings into sight.
  field.setRangeText(text.slice(0, -last.length), field.selectionStart, field.selectionEnd, "end");
  document.execCommand("insertText", false, last);
}
