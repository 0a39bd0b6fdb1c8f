/** Number boxes refuse a comma in most languages: one that is typed or pasted is the decimal point. */
export function decimalPoint(event: InputEvent): void {
  const box = event.target as HTMLInputElement;
  if (box.type !== "number" || !event.data?.includes(",")) return;
  event.preventDefault();
  document.execCommand("insertText", false, event.data.replace(",", "."));
}
