/** Where a pattern matches that begins with `word`, in a file that may be too long to be read as text. */
export function matchesIn(file: Buffer, word: string, pattern: RegExp): RegExpExecArray[] {
  const found: RegExpExecArray[] = [];
  for (let at = file.indexOf(word); at >= 0; at = file.indexOf(word, at + 1)) {
    const match = pattern.exec(file.toString("latin1", at, at + 200));
    if (match?.index === 0) found.push(Object.assign(match, { index: at }));
  }
  return found;
}
