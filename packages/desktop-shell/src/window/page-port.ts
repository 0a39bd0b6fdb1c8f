import type { Session } from "../browser/connection";
import type { Port } from "../page/port";
import { parcels } from "../page/values";

/** Above this, a value travels in slices: one message of hundreds of megabytes takes many seconds. */
export const INLINE = 4 * 1024 * 1024;
/** A multiple of three, so that the slices' base64 texts need no padding between them. */
const SLICE = 3 * 1024 * 1024;

const { pack, unpack } = parcels();
let lastHeld = 0;

/** The shell's end of a document's port. */
export class PagePort {
  constructor(private readonly session: Session, readonly objectId: string) {}

  /** The value that a page's message stands for. */
  async open(message: string): Promise<unknown> {
    const end = message.indexOf("\n");
    const [held = 0, ...sizes] = message.slice(0, end).split(",").map(Number);
    const parts = held ? await this.fetch(held, sizes) : null;
    if (parts) return unpack({ text: new TextDecoder().decode(parts[0]), bytes: parts.slice(1) });
    let at = end + 1 + (sizes[0] ?? 0);
    const text = message.slice(end + 1, at);
    const bytes = sizes.slice(1).map((size) => {
      const start = at;
      at += 4 * Math.ceil(size / 3);
      return new Uint8Array(Buffer.from(message.slice(start, at), "base64"));
    });
    return unpack({ text, bytes });
  }

  /** The message that carries a value to the page; a large one's parts have arrived there already. */
  async message(value: unknown): Promise<string> {
    const { text, bytes } = pack(value);
    const sizes = [text.length, ...bytes.map((part) => part.length)];
    if (sizes.reduce((sum, size) => sum + size) <= INLINE) {
      return `0,${sizes.join()}\n${text}${bytes.map((part) => base64(part)).join("")}`;
    }
    const held = ++lastHeld;
    const parts = [Buffer.from(text), ...bytes];
    const lengths = parts.map((part) => part.length);
    for (const [index, part] of parts.entries()) {
      for (let start = 0; start < part.length; start += SLICE) {
        await this.call("write", held, lengths, index, start, base64(part.subarray(start, start + SLICE)));
      }
    }
    return `${held},\n`;
  }

  async call<M extends keyof Port>(method: M, ...args: Parameters<Port[M]>): Promise<ReturnType<Port[M]>> {
    const { result } = await this.session.send("Runtime.callFunctionOn", {
      objectId: this.objectId,
      functionDeclaration: `function (...args) { return this.${method}(...args); }`,
      arguments: args.map((value) => ({ value })),
      returnByValue: true,
    });
    return result.value as ReturnType<Port[M]>;
  }

  private async fetch(held: number, sizes: number[]): Promise<Uint8Array[]> {
    const parts = sizes.map((size) => new Uint8Array(size));
    for (const [index, part] of parts.entries()) {
      const target = Buffer.from(part.buffer);
      for (let start = 0; start < part.length; start += SLICE) target.write(await this.call("read", held, index, start, start + SLICE), start, "base64");
    }
    await this.call("release", held);
    return parts;
  }
}

function base64(bytes: Uint8Array): string {
  return Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString("base64");
}
