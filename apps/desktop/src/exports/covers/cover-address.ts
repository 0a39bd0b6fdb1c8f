import { statSync } from "node:fs";
import { join } from "node:path";
import type { DesignRow, Vault } from "@wenucraft/vault";
import { libraryUrl } from "../../page-form/asset-url";

/** Where pages find a design's cover. The time in the address makes them fetch a redrawn one again. */
export function coverAddress(vault: Vault, { cover_path: path }: DesignRow): string | null {
  if (path === null) return null;
  const drawn = statSync(join(vault.root, path), { throwIfNoEntry: false });
  return drawn ? `${libraryUrl(path)}?v=${Math.round(drawn.mtimeMs)}` : libraryUrl(path);
}
