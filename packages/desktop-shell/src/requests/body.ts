import type { SchemeResponse } from "../types";

/** Asks for a slice at a time, and answers which bytes are left. */
export const REST_HEADER = "shell-rest";

const SLICE = 4 * 1024 * 1024;

interface Answered {
  status: number;
  headers: Record<string, string>;
  body: Buffer;
}

/**
 * What goes to the page of an answer. Of a large file only a slice is read: players take a shorter range than they
 * asked for and come back, and the pages' own `fetch` asks for the rest by its header.
 */
export async function readBody({ status, headers: given, body }: SchemeResponse, asker: "player" | "fetch" | "other"): Promise<Answered> {
  const headers = Object.fromEntries(Object.entries(given).map(([name, value]) => [name.toLowerCase(), value]));
  const range = asker === "other" ? null : rangeOf(status, headers);
  if (!range || range.end - range.start < SLICE || (asker === "player" && status !== 206)) {
    return { status, headers, body: await read(body, Infinity) };
  }
  const slice = await read(body, SLICE);
  const next = range.start + slice.length;
  if (asker === "fetch") headers[REST_HEADER] = `${next}-${range.end}`;
  else {
    headers["content-length"] = String(slice.length);
    headers["content-range"] = `bytes ${range.start}-${next - 1}/${range.size}`;
  }
  return { status, headers, body: slice };
}

/** The bytes that the answer holds, when parts of them can be asked for. */
function rangeOf(status: number, headers: Record<string, string>): { start: number; end: number; size: string } | null {
  const [, start, end, size] = /^bytes (\d+)-(\d+)\/(\d+|\*)$/.exec(headers["content-range"] ?? "") ?? [];
  if (status === 206 && size) return { start: Number(start), end: Number(end), size };
  const length = headers["content-length"];
  return status === 200 && headers["accept-ranges"] === "bytes" && length ? { start: 0, end: Number(length) - 1, size: length } : null;
}

async function read(body: SchemeResponse["body"], limit: number): Promise<Buffer> {
  if (!body) return Buffer.alloc(0);
  if (typeof body === "string") return Buffer.from(body).subarray(0, limit);
  if (body instanceof Uint8Array) return Buffer.from(body.buffer, body.byteOffset, Math.min(body.byteLength, limit));
  const chunks: Buffer[] = [];
  let length = 0;
  // Leaving the loop closes the stream.
  for await (const chunk of body) {
    const bytes = (typeof chunk === "string" ? Buffer.from(chunk) : chunk).subarray(0, limit - length);
    chunks.push(bytes);
    length += bytes.length;
    if (length >= limit) break;
  }
  return Buffer.concat(chunks, length);
}
