import type { FetchedAsset } from "@wenucraft/package-io";

const MAX_BYTES = 500 * 1048576;
const MAX_REDIRECTS = 5;

/** Reasons that go away once the computer is online. */
export const NO_CONNECTION = "no connection";
export const TIMED_OUT = "timed out";

/** Fetches one file of a shop export. Rejects with the reason in words for the person. */
export async function download(address: string, timeLimit = 60_000): Promise<FetchedAsset> {
  const signal = AbortSignal.timeout(timeLimit);
  const response = await request(address, signal);
  const contentType = response.headers.get("content-type");
  const bytes = await connected(signal, () => read(response));
  if (bytes.length === 0) throw new Error("the file is empty");
  if (isWebPage(contentType, bytes)) throw new Error("a web page came in its place");
  return { bytes, contentType };
}

async function request(address: string, signal: AbortSignal): Promise<Response> {
  // Pages may leave the scheme out: "//host/file".
  let url = parsed(address.startsWith("//") ? `https:${address}` : address);
  for (let hops = 0; hops <= MAX_REDIRECTS; hops++) {
    if (url?.protocol !== "http:" && url?.protocol !== "https:") throw new Error("not a web address");
    const current = url;
    const response = await connected(signal, () => fetch(current, { signal, redirect: "manual" }));
    const location = response.status >= 300 && response.status < 400 ? response.headers.get("location") : null;
    if (location === null) {
      if (response.ok) return response;
      await response.body?.cancel();
      throw new Error(response.status === 404 ? "no longer on the server" : `server said ${response.status}`);
    }
    await response.body?.cancel();
    url = parsed(location, current);
  }
  throw new Error("redirected too often");
}

const parsed = (address: string, base?: URL) => (URL.canParse(address, base) ? new URL(address, base) : null);

async function read(response: Response): Promise<Buffer> {
  const chunks: Uint8Array[] = [];
  let size = 0;
  if (!response.body) return Buffer.alloc(0);
  for await (const chunk of response.body as AsyncIterable<Uint8Array> & ReadableStream) {
    size += chunk.length;
    if (size > MAX_BYTES) throw new TooLarge("larger than 500MB");
    chunks.push(chunk);
  }
  return Buffer.concat(chunks, size);
}

class TooLarge extends Error {}

/** Whatever goes wrong on the wire is one of two things to a person. */
async function connected<T>(signal: AbortSignal, work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    if (error instanceof TooLarge) throw error;
    throw new Error(signal.aborted ? TIMED_OUT : NO_CONNECTION, { cause: error });
  }
}

/** A login page answered in place of a file would be stored as a broken picture. */
function isWebPage(contentType: string | null, bytes: Buffer): boolean {
  if (/^(text\/html|application\/xhtml\+xml)\b/i.test(contentType ?? "")) return true;
  const start = bytes.toString("latin1", 0, 4096).replace(/^(\xef\xbb\xbf|\s|<\?[^>]*\?>|<!--[\s\S]*?-->)+/, "");
  return /^<(!doctype\s+)?html\b/i.test(start);
}
