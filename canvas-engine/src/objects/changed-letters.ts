/**
 * Which letters were replaced, and by which others; capitals alone are no difference.
 * Of two equal letters, the one by the caret came or went: so many others stand behind that, before and after.
 */
export function changedLetters(before: string[], after: string[], behindCaret: number): { start: number; end: number; others: string[] } {
  const isSame = (a = "", b = "") => inCapitals(a) === inCapitals(b);
  const most = Math.min(before.length, after.length);
  let last = 0;
  let start = 0;
  const countLast = (limit: number) => {
    while (last < limit && isSame(before.at(-last - 1), after.at(-last - 1))) last += 1;
  };
  countLast(Math.min(behindCaret, most));
  while (start < most - last && isSame(before[start], after[start])) start += 1;
  countLast(most - start);
  return { start, end: before.length - last, others: after.slice(start, after.length - last) };
}

/**
 * Where each place between letters is once only their case is another. Some letters are two then, as "ß" is "SS".
 * Null when the text says something else.
 */
export function placesInOtherCase(before: string[], after: string[]): number[] | null {
  const [from, to] = [before.map(inCapitals), after.map(inCapitals)];
  if (from.join("") !== to.join("")) return null;
  let [place, passed, wanted] = [0, 0, 0];
  return [0, ...from.map((letter) => {
    wanted += letter.length;
    while (passed < wanted) passed += to[place++]!.length;
    return place;
  })];
}

/** By way of small letters, since "ẞ" is a capital already. A field writes a line's end in its own way. */
const inCapitals = (letter: string) => (letter === "\r\n" ? "\n" : letter.toLowerCase().toUpperCase());
