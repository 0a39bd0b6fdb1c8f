import { readFile } from "node:fs/promises";
import { basename, dirname, extname, join, resolve, sep } from "node:path";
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

/** The internal addresses of what the shell loads into windows: folders of the disk, and documents given as text. */
export class Sites {
  private readonly folders: string[] = [];
  private readonly documents = new Map<string, { html: string; scripts: boolean }>();
  private lastDocument = 0;

  /** `schemes`: what a page may connect to beside its own address. */
  constructor(private readonly name: string, private readonly schemes: string[]) {}

  /** The first folder keeps its address from run to run, and with it what its pages store. */
  addressOf(file: string): string {
    const folder = dirname(resolve(file));
    if (!this.folders.includes(folder)) this.folders.push(folder);
    const index = this.folders.indexOf(folder);
    return `https://${this.name}${index === 0 ? "" : `-${index + 1}`}.internal/${encodeURIComponent(basename(file))}`;
  }

  addDocument(html: string, scripts: boolean): string {
    const address = `https://${this.name}-document.internal/${++this.lastDocument}`;
    this.documents.set(address, { html, scripts });
    return address;
  }

  removeDocument(address: string): void {
    this.documents.delete(address);
  }

  owns(url: URL): boolean {
    return url.hostname === `${this.name}-document.internal` || this.folderOf(url) !== undefined;
  }

  async answer(url: URL): Promise<Answer> {
    const document = this.documents.get(url.origin + url.pathname);
    if (document) return { status: 200, headers: this.headers(".html", document.scripts), body: document.html };
    const folder = this.folderOf(url);
    const file = folder && fileIn(folder, url.pathname);
    const body = file ? await readFile(file).catch(() => null) : null;
    if (!file || !body) return { status: 404, headers: { "content-type": "text/plain" }, body: "not found" };
    return { status: 200, headers: this.headers(extname(file), true), body };
  }

  private folderOf(url: URL): string | undefined {
    if (url.hostname === `${this.name}.internal`) return this.folders[0];
    const number = /^-(\d+)\.internal$/.exec(url.hostname.slice(this.name.length))?.[1];
    return number && url.hostname.startsWith(this.name) ? this.folders[Number(number) - 1] : undefined;
  }

  /** Requests over http reach the shell, which answers or stops them; sockets would pass it by. */
  private headers(extension: string, scripts: boolean): Record<string, string> {
    const connect = ["http:", "https:", "blob:", "data:", ...this.schemes.map((scheme) => `${scheme}:`)].join(" ");
    return {
      "content-type": TYPES[extension.toLowerCase()] ?? "application/octet-stream",
      "content-security-policy": `connect-src ${connect}${scripts ? "" : "; script-src 'none'"}`,
      "cache-control": "no-store",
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
