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
  const done = [
    added.length ? `Imported ${inShort(added.map(({ name, file }) => name ?? file))}` : "Nothing imported",
    saved > 0 && `, ${(saved / MIB).toFixed(1)}MB saved by sharing files`,
    kept.length > 0 && `; your changes stay in ${inShort(kept)}`,
  ].filter(Boolean).join("");
  if (open.length === 0) return done;
  // Of a long line, the header shows the beginning.
  return isLeft ? `${firstFew(open.map(reason), " · ")} — ${done}` : `${done} — see the note above`;
}

const inShort = (names: string[]): string =>
  names.slice(0, 2).map((name) => `“${name}”`).join(", ") + (names.length > 2 ? ` and ${names.length - 2} more` : "");

const reason = (result: ImportResult): string =>
  result.ok ? `${result.name ?? result.file}: ${result.missing!.length} of its files could not be downloaded` : `${result.file} could not be imported: ${result.error}`;
