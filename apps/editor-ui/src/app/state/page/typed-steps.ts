/** Longer than most people take from one letter of a word to the next. */
const PAUSE_MS = 700;

/**
 * Makes undo steps of what is typed into a text, on the canvas or beside it: `finishStep` is called before the next key does its work
 * when somebody has paused, moved the caret, or turned from writing to deleting or back, and around what is pasted or cut.
 * No timer ends a step: letters that are composed of several keys stay together.
 */
export function cutTyping(field: HTMLTextAreaElement, finishStep: () => void): void {
  const caret = () => `${field.selectionStart} ${field.selectionEnd}`;
  let last = { way: "", caret: "", at: 0 };
  /** When the last key was pressed: a busy computer may come to it much later. */
  let pressed = 0;

  function begin(way: string): void {
    const goesOn = way !== "" && way === last.way && caret() === last.caret && pressed - last.at < PAUSE_MS;
    if (!goesOn) finishStep();
    last.way = way;
  }

  // Of Tab, no later listener hears.
  field.addEventListener("keydown", ({ timeStamp }) => (pressed = timeStamp), true);
  field.addEventListener("compositionstart", () => begin("write"));
  field.addEventListener("beforeinput", (event) => {
    // The browser's own undo knows letters, but not their looks.
    if (event.inputType.startsWith("history")) event.preventDefault();
    else if (!event.isComposing) begin(wayOf(event.inputType));
  });
  // The text has the new letters by now.
  field.addEventListener("input", () => {
    last = { ...last, caret: caret(), at: pressed };
    // It is a step at once, or none: a word may have been pasted over itself.
    if (last.way === "") finishStep();
  });
}

/** Nothing goes on with what is pasted, dropped or cut. */
function wayOf(inputType: string): string {
  if (/(FromPaste|FromDrop|ByCut|ByDrag)/.test(inputType)) return "";
  return inputType.startsWith("delete") ? "delete" : "write";
}
