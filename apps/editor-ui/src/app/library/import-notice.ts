import type { ImportResult, ImportedDesign } from "@wenucraft/bridge";
import { firstFew } from "../ui/first-few";

const MIB = 1024 * 1024;

export const isComplete = (result: ImportResult): boolean => result.ok && !result.missing?.length;

/** One line about a whole import. Once the library has been left, nothing else tells of the files that failed. */
export function importNotice(results: ImportResult[], isLeft = false): string {
  const open = results.filter((result) => !isComplete(result));
  const added = results.filter((result): result is ImportedDesign => result.ok);
  const kept = added.flatMap((result) => result.kept?.name ?? []);
  const saved = added.reduce((sum, { bytesSaved }) => sum + (bytesSaved || 0), 0);
  return [
    added.length ? `Imported ${inShort(added.map(({ name, file }) => name ?? file))}` : "Nothing imported",
    saved > 0 && `, ${(saved / MIB).toFixed(1)}MB saved by sharing files`,
    kept.length > 0 && `; your changes stay in ${inShort(kept)}`,
    open.length > 0 && ` — ${isLeft ? firstFew(open.map(reason), " · ") : "see the note above"}`,
  ].filter(Boolean).join("");
}

const inShort = (names: string[]): string =>
  names.slice(0, 2).map((name) => `“${name}”`).join(", ") + (names.length > 2 ? ` and ${names.length - 2} more` : "");

const reason = (result: ImportResult): string =>
  result.ok ? `${result.name ?? result.file}: ${result.missing!.length} of its files could not be downloaded` : `${result.file}: ${result.error}`;
