import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";

/** A design's document as it is stored, which may be damaged; null when it can't be read. */
export const documentText = (root: string, id: string): string | null => readText(join(root, "designs", id, "document.json"));

/** The recovery copies as texts, by design. */
export function unsavedWork(root: string): Map<string, string> {
  const folder = join(root, "recovery");
  const copies = new Map<string, string>();
  for (const name of readNames(folder)) {
    const text = name.endsWith(".json") ? readText(join(folder, name)) : null;
    const id = text && designOf(text);
    if (id) copies.set(id, text);
  }
  return copies;
}

function designOf(recoveryCopy: string): string | null {
  try {
    return String((JSON.parse(recoveryCopy) as { id?: unknown }).id);
  } catch {
    return null;
  }
}

function readText(path: string): string | null {
  try {
    return readFileSync(path, "utf8");
  } catch {
    return null;
  }
}

function readNames(folder: string): string[] {
  try {
    return readdirSync(folder);
  } catch {
    return [];
  }
}
