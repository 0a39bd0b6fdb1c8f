/** Number boxes refuse a comma in most languages: take one that is typed or pasted as the decimal point. */
export function decimalPoint(event: InputEvent): void {
  if (!event.data?.includes(",")) return;
  event.preventDefault();
  document.execCommand("insertText", false, event.data.replace(",", "."));
}
