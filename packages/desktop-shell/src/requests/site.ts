import { readFile } from "node:fs/promises";
import { basename, dirname, extname, join, resolve, sep } from "node:path";
import { addressPattern } from "../page/scheme-urls";
import type { SchemeResponse } from "../types";
import type { Answer } from "./answer";

const TYPES: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".mjs": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json",
  ".map": "application/json",
  ".wasm": "application/wasm",
  ".svg": "image/svg+xml",
  ".png": "image/png",
  ".jpg": "image/jpeg",
  ".jpeg": "image/jpeg",
  ".webp": "image/webp",
  ".gif": "image/gif",
  ".ico": "image/x-icon",
  ".woff2": "font/woff2",
  ".woff": "font/woff",
  ".ttf": "font/ttf",
  ".otf": "font/otf",
  ".mp4": "video/mp4",
  ".webm": "video/webm",
  ".mp3": "audio/mpeg",
  ".wav": "audio/wav",
  ".pdf": "application/pdf",
};

/** Named after its content, it never changes: a page that is loaded again need not compile it again. */
const HASHED_SCRIPT = /-[0-9A-Z]{8}\.js$/;

/** The internal addresses of what the shell loads into windows: folders of the disk, documents given as text, and bytes. */
export class Sites {
  private readonly folders: string[] = [];
  private readonly published = new Map<string, SchemeResponse>();
  private last = 0;

  /** `schemes`: what a page may connect to beside its own address. */
  constructor(private readonly name: string, readonly schemes: string[]) {}

  /** The first folder keeps its address from run to run, and with it what its pages store. */
  addressOf(file: string): string {
    const folder = dirname(resolve(file));
    if (!this.folders.includes(folder)) this.folders.push(folder);
    const index = this.folders.indexOf(folder);
    return `https://${this.name}${index === 0 ? "" : `-${index + 1}`}.internal/${encodeURIComponent(basename(file))}`;
  }

  publishDocument(html: string, scripts: boolean): string {
    const address = this.freeAddress();
    this.published.set(address, { status: 200, headers: this.headers("document.html", scripts), body: this.markup(html, new URL(address).origin) });
    return address;
  }

  publish(body: Uint8Array): string {
    const address = this.freeAddress();
    this.published.set(address, { status: 200, headers: { "access-control-allow-origin": "*" }, body });
    return address;
  }

  withdraw(address: string): void {
    this.published.delete(address);
  }

  owns(url: URL): boolean {
    return url.hostname === `${this.name}-document.internal` || this.folderOf(url) !== undefined;
  }

  async answer(url: URL): Promise<Answer> {
    const published = this.published.get(url.href);
    if (published) return published;
    const folder = this.folderOf(url);
    const file = folder && fileIn(folder, url.pathname);
    const body = file ? await readFile(file).catch(() => null) : null;
    if (!file || !body) return { status: 404, headers: { "content-type": "text/plain" }, body: "not found" };
    const isPage = extname(file).toLowerCase() === ".html";
    return { status: 200, headers: this.headers(file, true), body: isPage ? this.markup(body.toString(), url.origin) : body };
  }

  /** Markup is read before any script could turn its addresses into those that the engine knows. */
  private markup(html: string, origin: string): string {
    return this.schemes.length > 0 ? html.replace(new RegExp(addressPattern(this.schemes), "g"), `$1${origin}/`) : html;
  }

  private freeAddress(): string {
    return `https://${this.name}-document.internal/${++this.last}`;
  }

  private folderOf(url: URL): string | undefined {
    if (url.hostname === `${this.name}.internal`) return this.folders[0];
    const number = /^-(\d+)\.internal$/.exec(url.hostname.slice(this.name.length))?.[1];
    return number && url.hostname.startsWith(this.name) ? this.folders[Number(number) - 1] : undefined;
  }

  /** Requests over http reach the shell, which answers or stops them; sockets would pass it by. */
  private headers(file: string, scripts: boolean): Record<string, string> {
    const connect = ["http:", "https:", "blob:", "data:", ...this.schemes.map((scheme) => `${scheme}:`)].join(" ");
    return {
      "content-type": TYPES[extname(file).toLowerCase()] ?? "application/octet-stream",
      "content-security-policy": `connect-src ${connect}${scripts ? "" : "; script-src 'none'"}`,
      "cache-control": HASHED_SCRIPT.test(file) ? "max-age=31536000, immutable" : "no-store",
    };
  }
}

function fileIn(folder: string, path: string): string | null {
  try {
    const file = join(folder, decodeURIComponent(path));
    return file.startsWith(folder + sep) && !file.includes("\0") ? file : null;
  } catch {
    return null;
  }
}
