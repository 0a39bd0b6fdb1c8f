import type { CricutExportResult, ImageExportResult, PdfExportResult, SvgExportResult, VideoExportResult } from "@wenucraft/bridge";

const fileName = (path: string): string => path.split(/[/\\]/).pop() || path;

const saved = (file: string | undefined): string => `Saved ${fileName(file ?? "")}`;
const more = (files: string[]): string => (files.length > 1 ? ` and ${files.length - 1} more` : "");

/** What the status line says of a finished export. */
export const outcome = {
  pdf({ files, pages, sheet, copies = 1 }: PdfExportResult): string {
    const asImages = pages.filter(({ route }) => route === "raster").length;
    return [
      `${saved(files[0])} — ${pages.length} page${pages.length === 1 ? "" : "s"}`,
      sheet && sheet.paper !== "the design size" ? ` on ${sheet.paper}` : "",
      copies > 1 ? `, ${copies} to a sheet` : "",
      asImages > 0 ? `, ${asImages} as images` : "",
    ].join("");
  },

  images({ files, pages }: ImageExportResult, label: string): string {
    const [first] = pages;
    const size = first ? ` — ${first.width} × ${first.height} px` : "";
    return files.length > 1 ? `Saved ${files.length} ${label}s, one per page${size}` : saved(files[0]) + size;
  },

  svg: ({ files, outlinedFonts }: SvgExportResult): string =>
    saved(files[0]) + more(files) + (outlinedFonts.length > 0 ? " — text in orvane fonts written as shapes" : ""),

  cricut({ files, mode, ok, problems }: CricutExportResult): string {
    const ready = mode === "cut" && ok ? " — ready for Design Space" : "";
    const told = problems.length > 0 ? ` — ${problems.map(({ message }) => message).join(" ")}` : "";
    return saved(files[0]) + more(files) + ready + told;
  },

  video({ file, format, width, height, seconds, audio, lostMusic }: VideoExportResult): string {
    const other = format && format !== "mp4" ? ` — saved as ${format.toUpperCase()}: this machine cannot encode MP4` : "";
    // First: of a long line, the end may be out of sight.
    const start = lostMusic ? `Saved without the music, which can't be read: ${fileName(file)}` : saved(file);
    return `${start} — ${width} × ${height}, ${seconds} s${audio ? " with sound" : ""}${other}`;
  },
};
