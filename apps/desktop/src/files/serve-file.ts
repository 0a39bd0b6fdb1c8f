import { open } from "node:fs/promises";
import type { SchemeResponse } from "@wenucraft/desktop-shell";
import { contentTypeOf } from "./content-types";

/** Most pictures are read at once. */
const PIECE = 1024 * 1024;

/** Answers a file, or the part of it that the `range` header asks for: media elements seek that way. */
export async function serveFile(path: string, request: { headers: Record<string, string> }): Promise<SchemeResponse> {
  const file = await open(path);
  let streams = false;
  try {
    const { size } = await file.stat();
    const headers = {
      "content-type": contentTypeOf(path),
      "accept-ranges": "bytes",
      "access-control-allow-origin": "*",
    };
    const range = requestedRange(request.headers["range"], size);
    if (range === "unsatisfiable") {
      return { status: 416, headers: { ...headers, "content-range": `bytes */${size}` }, body: null };
    }
    if (size === 0) return { status: 200, headers: { ...headers, "content-length": "0" }, body: null };

    const { start, end } = range ?? { start: 0, end: size - 1 };
    streams = true;
    return {
      status: range ? 206 : 200,
      headers: {
        ...headers,
        ...(range && { "content-range": `bytes ${start}-${end}/${size}` }),
        "content-length": String(end - start + 1),
      },
      body: file.createReadStream({ start, end, highWaterMark: PIECE }),
    };
  } finally {
    // The stream closes the file itself.
    if (!streams) await file.close();
  }
}

/** Null when there is no usable range: the whole file is answered then. */
function requestedRange(header: string | undefined, size: number): { start: number; end: number } | "unsatisfiable" | null {
  const match = /^bytes=(\d*)-(\d*)$/.exec(header ?? "");
  if (!match || size === 0) return null;
  const [, from = "", to = ""] = match;
  if (from === "" && to === "") return null;
  const start = from === "" ? Math.max(0, size - Number(to)) : Number(from);
  const end = from === "" || to === "" ? size - 1 : Math.min(Number(to), size - 1);
  return start > end || start >= size ? "unsatisfiable" : { start, end };
}
