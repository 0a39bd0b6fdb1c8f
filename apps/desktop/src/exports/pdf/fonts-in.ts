/** The fonts inside a PDF: how many programs are embedded, and their names without the mark of a subset. */
export function fontsIn(pdf: Uint8Array): { fonts: number; fontNames: string[] } {
  const text = Buffer.from(pdf.buffer, pdf.byteOffset, pdf.byteLength).toString("latin1");
  const names = Array.from(text.matchAll(/\/BaseFont\s*\/([\w+.-]+)/g), ([, name]) => name!.replace(/^[A-Z]{6}\+/, ""));
  return { fonts: text.match(/\/FontFile/g)?.length ?? 0, fontNames: [...new Set(names)] };
}
