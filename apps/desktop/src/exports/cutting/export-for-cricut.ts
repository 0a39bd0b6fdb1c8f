import { readFile } from "node:fs/promises";
import { basename, join } from "node:path";
import type { CricutExportResult, PageDesign } from "@wenucraft/bridge";
import { printCutFit, printInches } from "@wenucraft/design-format";
import type { CricutJob, Exporters } from "../exporters";
import { exportDesignImages } from "../images";
import { exportDesignSvg } from "../svg/export-design-svg";
import { cricutReport } from "./cricut-report";

const PRINT_DPI = 300;

/** Files for a cutting machine: pictures that it cuts around, or shapes that it cuts out. */
export const exportForCricut: Exporters["exportForCricut"] = (job) => (job.mode === "cut" ? writeCutFiles(job) : drawForPrintThenCut(job));

async function writeCutFiles({ doc, outDir, baseName, pages, mode: _, ...job }: CricutJob): Promise<CricutExportResult> {
  const { files } = await exportDesignSvg({
    ...job,
    doc: withoutWhitePages(doc),
    outFile: join(outDir, `${baseName}.svg`),
    options: { pages },
    // The machine's software has none of the app's fonts.
    outlineFonts: Object.keys(doc.fontUrls ?? {}),
    use: "cut",
  });
  const reports = await Promise.all(files.map(async (file) => ({ file: basename(file), ...cricutReport(await readFile(file, "utf8")) })));
  return {
    mode: "cut",
    files,
    outDir,
    inches: printInches(doc),
    problems: reports.flatMap(({ file, problems }) => problems.map((problem) => ({ ...problem, file }))),
    paths: reports.reduce((sum, { paths }) => sum + paths, 0),
    ok: reports.every(({ ok }) => ok),
  };
}

const WHITE = /^(#fff(fff)?(ff)?|#ffff|white|rgba?\(255,255,255(,1)?\))$/i;

/** Every new design begins on white paper, which would be one more rectangle to cut. A page in another colour may be the card itself. */
const withoutWhitePages = (doc: PageDesign): PageDesign => ({
  ...doc,
  pages: doc.pages.map((page) => (WHITE.test(String(page.background).replace(/\s/g, "")) ? { ...page, background: "" } : page)),
});

async function drawForPrintThenCut({ mode: _, vaultRoot: __, ...job }: CricutJob): Promise<CricutExportResult> {
  const inches = printInches(job.doc);
  const { files, pages } = await exportDesignImages({ ...job, format: "png", transparent: true, dpi: PRINT_DPI, fullSize: true });
  const fit = printCutFit(inches);
  return {
    mode: "print",
    files,
    outDir: job.outDir,
    inches,
    problems: fit?.note ? [{ kind: "size", message: fit.note }] : [],
    pages,
    fit,
    ok: fit?.fits ?? true,
  };
}
