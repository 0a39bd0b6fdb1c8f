import { stat } from "node:fs/promises";
import { join, sep } from "node:path";
import type { SchemeHandler, SchemeResponse } from "@wenucraft/desktop-shell";
import { isEndlessDrawing } from "./endless-drawing";
import { serveFile } from "./serve-file";

export interface SchemeRoots {
  /** The app's own files. */
  app: string;
  /** The library: every other host. */
  vault: string;
}

/** Answers `wenu://` addresses: `wenu://app/…` from the app's assets, `wenu://vault/…` from the library. */
export function schemeHandler(roots: SchemeRoots): SchemeHandler {
  return async (request) => {
    try {
      const path = await fileBehind(request.url, roots);
      return path ? await serveFile(path, request) : plain(404, "not found");
    } catch {
      return plain(500, "error");
    }
  };
}

async function fileBehind(address: string, roots: SchemeRoots): Promise<string | null> {
  const url = new URL(address);
  const root = join(url.hostname === "app" ? roots.app : roots.vault, sep);
  const path = join(root, decoded(url.pathname) ?? "");
  // The separator at the root's end keeps out a sibling whose name begins like it.
  if (!path.startsWith(root)) return null;
  const found = await stat(path).catch(() => null);
  return found?.isFile() && !isEndlessDrawing(path) ? path : null;
}

function decoded(path: string): string | null {
  try {
    return decodeURIComponent(path);
  } catch {
    return null;
  }
}

const plain = (status: number, body: string): SchemeResponse => ({ status, headers: { "content-type": "text/plain" }, body });
