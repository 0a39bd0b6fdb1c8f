import { computed, linkedSignal, signal } from "@angular/core";
import { MARK_ZONE, PAPER_SIZES, pdfPageInches } from "@wenucraft/design-format";
import type { CricutMode, ExportChoice, ExportFormat } from "./export-choice";
import type { ExportSize } from "./export-size";
import { type Copy, copiesOn, describeSheet, papersFor } from "./paper-fit";
import { resolutionsOf, usualOf } from "./raster-size";

const LABELS: Record<ExportFormat, string> = { pdf: "PDF", png: "PNG", jpeg: "JPG", svg: "SVG", cricut: "Cricut", video: "Video" };

/** What a person has set in the export menu, and what follows from it for the design's size. */
export function exportOptions(size: () => ExportSize, designId: () => string | undefined, offers: { svg: () => boolean; cricut: () => boolean }) {
  const formats = computed<ExportFormat[]>(() => {
    if (size().motion) return ["video"];
    return ["pdf", "png", "jpeg", ...(offers.svg() ? ["svg" as const] : []), ...(offers.cricut() ? ["cricut" as const] : [])];
  });
  /** Always one that is offered. */
  const format = linkedSignal<ExportFormat[], ExportFormat>({
    source: formats,
    computation: (offered, previous) => (previous && offered.includes(previous.value) ? previous.value : offered[0]!),
  });
  /** They are one design's. A single page has no field to clear. */
  const pages = linkedSignal({ source: computed(() => size().pageCount > 1 && designId()), computation: () => "" });

  const transparent = signal(false);
  const resolutions = computed(() => resolutionsOf(size()));
  const listed = computed(() => JSON.stringify(resolutions().map(({ as }) => as)));
  /** A place in the list: none until somebody chooses, nor for a design with another list, where "1×" would be a draft. */
  const level = linkedSignal<string, number | null>({ source: listed, computation: () => null });
  const resolution = computed(() => resolutions()[level() ?? -1] ?? usualOf(resolutions()));

  const bleed = signal(false);
  const cropMarks = signal(false);
  const background = signal(true);
  const paperId = signal<string | null>(null);
  const multiple = signal(false);
  const inches = computed(() => size().inches ?? pdfPageInches(size()));
  const copy = computed<Copy>(() => ({ inches: inches(), bleed: bleed() ? size().bleed : 0, marks: cropMarks() ? MARK_ZONE : 0 }));
  const paper = computed(() => PAPER_SIZES.find(({ id }) => id === paperId()) ?? null);

  const cricutMode = signal<CricutMode>("print");
  const withMusic = signal(true);

  return {
    formats, format, pages, transparent, level, resolutions, resolution, inches,
    bleed, cropMarks, background, paper, paperId, multiple, cricutMode, withMusic,
    labelOf: (format: ExportFormat): string => LABELS[format],
    papers: computed(() => papersFor(copy())),
    perSheet: computed(() => (paper() ? copiesOn(copy(), paper()!) : 1)),
    sheetNote: computed(() => (paper() ? describeSheet(copy(), paper()!, multiple()) : "")),

    choice(): ExportChoice {
      const named = pages().trim() ? { pages: pages().trim() } : {};
      const chosen = format();
      switch (chosen) {
        case "video":
          return { format: chosen, audio: withMusic() };
        case "svg":
          return { format: chosen, ...named };
        case "cricut":
          return { format: chosen, mode: cricutMode(), ...named };
        case "pdf":
          return {
            format: chosen,
            ...named,
            ...(bleed() && { bleed: true }),
            ...(cropMarks() && { cropMarks: true }),
            ...(paper() && { paper: paper()!.id, multiple: multiple() }),
            ...(!background() && { background: false }),
          };
        case "png":
        case "jpeg":
          return {
            format: chosen,
            ...named,
            ...resolution().as,
            ...(chosen === "png" && transparent() && { transparent: true }),
          };
      }
    },
  };
}
