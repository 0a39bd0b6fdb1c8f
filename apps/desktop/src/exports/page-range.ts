/** The pages that a text such as "1,3-5" names, counted from 0; a blank text names them all. */
export function parsePageRange(text: string | undefined | null, pageCount: number): number[] {
  const every = Array.from({ length: pageCount }, (_, index) => index);
  if (!text?.trim()) return every;
  const parts = text.split(",").map((part) => {
    const match = /^\s*(\d+)\s*(?:-\s*(\d+)\s*)?$/.exec(part);
    if (!match) throw new Error(`"${part.trim()}" is not a page or a range like 2-4`);
    const ends = [Number(match[1]), Number(match[2] ?? match[1])];
    return { first: Math.min(...ends), last: Math.max(...ends) };
  });
  const named = every.filter((index) => parts.some(({ first, last }) => first <= index + 1 && index + 1 <= last));
  if (named.length === 0) throw new Error(`No pages in "${text}": the design has ${pageCount}`);
  return named;
}
