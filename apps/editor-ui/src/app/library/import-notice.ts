import type { ImportResult, ImportedDesign } from "@wenucraft/bridge";

const MIB = 1024 * 1024;

export const isComplete = (result: ImportResult): boolean => result.ok && !result.missing?.length;

/** One line about a whole import. */
export function importNotice(results: ImportResult[]): string {
  const added = results.filter((result): result is ImportedDesign => result.ok);
  const names = added.slice(0, 2).map(({ name, file }) => `“${name ?? file}”`).join(", ");
  const saved = added.reduce((sum, { bytesSaved }) => sum + (bytesSaved || 0), 0);
  return [
    added.length ? `Imported ${names}` : "Nothing imported",
    added.length > 2 && ` and ${added.length - 2} more`,
    saved > 0 && `, ${(saved / MIB).toFixed(1)}MB saved by sharing files`,
    !results.every(isComplete) && " — see the note above",
  ].filter(Boolean).join("");
}
