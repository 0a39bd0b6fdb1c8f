import type { DesignDocument, DesignPage } from "./document";
import { isRecord } from "./records";

/** What every reader of a document counts on: a size, pages, their elements, and guides that are numbers. What is none of it goes. */
export function soundDocument(document: DesignDocument): DesignDocument {
  const { pages, grid } = document;
  return {
    ...document,
    width: Number(document.width) || 0,
    height: Number(document.height) || 0,
    pages: records<DesignPage>(pages).map((page) => ({ ...page, elements: records(page.elements) })),
    ...(grid !== undefined && { grid: { ...grid, v: numbers(grid?.v), h: numbers(grid?.h) } }),
  };
}

const records = <T>(list: unknown) => listed(list).filter(isRecord) as T[];
/** Stored as text they count too. */
const numbers = (list: unknown) => listed(list).filter((value) => typeof value === "number" || typeof value === "string").map(Number).filter(Number.isFinite);
const listed = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
