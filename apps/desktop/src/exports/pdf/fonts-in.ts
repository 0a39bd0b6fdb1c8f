import { matchesIn } from "./matches-in";

/** The fonts inside a PDF: how many programs are embedded, and their names without the mark of a subset. */
export function fontsIn(pdf: Buffer): { fonts: number; fontNames: string[] } {
  const names = matchesIn(pdf, "/BaseFont", /\/BaseFont\s*\/([\w+.-]+)/).map(([, name]) => name!.replace(/^[A-Z]{6}\+/, ""));
  return { fonts: matchesIn(pdf, "/FontFile", /\/FontFile/).length, fontNames: [...new Set(names)] };
}
