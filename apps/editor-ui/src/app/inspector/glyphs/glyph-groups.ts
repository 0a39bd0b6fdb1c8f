export interface GlyphGroup {
  title: string;
  /** Code points, ascending. */
  codes: number[];
}

/** The kinds of characters, in the order shown; each one belongs to the first that takes it. */
const KINDS: readonly { title: string; takes: (code: number) => boolean }[] = [
  { title: "Swashes, ornaments & alternates", takes: (code) => code >= 0xe000 && code <= 0xf8ff },
  { title: "Punctuation & symbols", takes: (code) => (code >= 0xa1 && code <= 0xbf) || code === 0xd7 || code === 0xf7 || (code >= 0x2000 && code <= 0x2bff) },
  { title: "Accented letters", takes: (code) => code >= 0xc0 && code <= 0x24f },
  { title: "Ligatures", takes: (code) => code >= 0xfb00 && code <= 0xfb4f },
  { title: "Other", takes: (code) => code > 0x7e },
  { title: "Keyboard", takes: () => true },
];

/** Without blanks and control characters. */
const isShown = (code: number) => code > 0x20 && (code < 0x7f || code > 0xa0);

export function glyphGroups(codes: readonly number[], query = ""): GlyphGroup[] {
  const byKind = KINDS.map(({ title }) => ({ title, codes: [] as number[] }));
  for (const code of codes) if (isShown(code)) byKind[KINDS.findIndex(({ takes }) => takes(code))]!.codes.push(code);
  const wanted = matcher(query.trim());
  return byKind
    .map((group) => (wanted && !group.title.toLowerCase().includes(query.trim().toLowerCase()) ? { ...group, codes: group.codes.filter(wanted) } : group))
    .filter((group) => group.codes.length > 0);
}

/** By the character itself, or by its code or a part of that. */
function matcher(text: string): ((code: number) => boolean) | null {
  if (!text) return null;
  const digits = /^(?:u\+)?([0-9a-f]{2,6})$/i.exec(text)?.[1]?.toLowerCase();
  const typed = [...text].length === 1 ? text.codePointAt(0) : undefined;
  return (code) => code === typed || (digits !== undefined && (code === parseInt(digits, 16) || code.toString(16).includes(digits)));
}

export const glyphCode = (code: number): string => `U+${code.toString(16).toUpperCase().padStart(4, "0")}`;

/** The first so many characters of all groups, which keep their whole numbers. */
export function firstGlyphs(groups: readonly GlyphGroup[], limit: number): (GlyphGroup & { count: number })[] {
  let left = limit;
  return groups.flatMap(({ title, codes }) => {
    const shown = codes.slice(0, Math.max(0, left));
    left -= shown.length;
    return shown.length > 0 ? [{ title, codes: shown, count: codes.length }] : [];
  });
}
