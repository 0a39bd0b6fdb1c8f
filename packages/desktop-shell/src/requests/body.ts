import type { SchemeResponse } from "../types";

/** A range's answer may be shorter than asked: players come back for the rest, and nothing is read that nobody plays. */
const SLICE = 4 * 1024 * 1024;

/** What goes to the page of an answer, with its headers made to match. */
export async function readBody({ status, headers, body }: SchemeResponse): Promise<{ status: number; headers: Record<string, string>; body: Buffer }> {
  const range = status === 206 ? contentRange(headers) : null;
  const limit = range ? SLICE : Infinity;
  const bytes = await read(body, limit);
  if (!range || bytes.length === range.end - range.start + 1) return { status, headers, body: bytes };
  const shorter: Record<string, string> = {};
  for (const [name, value] of Object.entries(headers)) {
    const lower = name.toLowerCase();
    if (lower === "content-length") shorter[name] = String(bytes.length);
    else if (lower === "content-range") shorter[name] = `bytes ${range.start}-${range.start + bytes.length - 1}/${range.size}`;
    else shorter[name] = value;
  }
  return { status, headers: shorter, body: bytes };
}

function contentRange(headers: Record<string, string>): { start: number; end: number; size: string } | null {
  const value = Object.entries(headers).find(([name]) => name.toLowerCase() === "content-range")?.[1];
  const match = /^bytes (\d+)-(\d+)\/(\d+|\*)$/.exec(value ?? "");
  return match ? { start: Number(match[1]), end: Number(match[2]), size: match[3]! } : null;
}

async function read(body: SchemeResponse["body"], limit: number): Promise<Buffer> {
  if (!body) return Buffer.alloc(0);
  if (typeof body === "string") return Buffer.from(body);
  if (body instanceof Uint8Array) return Buffer.from(body.buffer, body.byteOffset, Math.min(body.byteLength, limit));
  const chunks: Buffer[] = [];
  let length = 0;
  // Leaving the loop closes the stream.
  for await (const chunk of body) {
    const bytes = typeof chunk === "string" ? Buffer.from(chunk) : chunk;
    chunks.push(bytes.subarray(0, limit - length));
    length += chunks.at(-1)!.length;
    if (length >= limit) break;
  }
  return Buffer.concat(chunks, length);
}
