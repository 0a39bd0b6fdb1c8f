import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { App } from "../app";

/** Pictures and measurements of a run lie beside the folder of the main script. */
export function benchOut(app: App): string {
  const folder = join(app.places.folder, "../bench-out");
  mkdirSync(folder, { recursive: true });
  return folder;
}
