import { basename, dirname, extname, join } from "node:path";

/** Where an export goes: its files are named after `baseName`, whatever extension was typed. */
export interface ExportTarget {
  outDir: string;
  baseName: string;
}

export const targetOf = (file: string): ExportTarget => ({ outDir: dirname(file), baseName: basename(file, extname(file)) });

/**
 * Every file that an export writes. The exporters name theirs here, and so does the question whether one may be replaced.
 * `pages`, counted from 0, go to files of their own.
 */
export function exportFiles({ outDir, baseName }: ExportTarget, extension: string, pages?: readonly number[]): string[] {
  return (pages?.map((index) => `-p${index + 1}`) ?? [""]).map((page) => join(outDir, `${baseName}${page}.${extension}`));
}

/** SVG files: only one of several names its page. */
export const svgFiles = (outFile: string, pages: readonly number[]): string[] =>
  exportFiles(targetOf(outFile), "svg", pages.length > 1 ? pages : undefined);
