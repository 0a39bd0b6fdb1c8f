import { setImmediate as nextTurn } from "node:timers/promises";
import type { Session } from "../browser/connection";
import type { Port, Slice } from "../page/port";
import { parcels } from "../page/values";
import type { Sites } from "../requests/site";

/** Above this, a value's parts travel on their own, in slices: one message of hundreds of megabytes takes many seconds. */
export const INLINE = 1024 * 1024;
const READ_SLICE = 4 * 1024 * 1024;
const WRITE_SLICE = 8 * 1024 * 1024;

const { pack, unpack } = parcels();
let lastHeld = 0;

/** The shell's end of a document's port. */
export class PagePort {
  constructor(private readonly session: Session, private readonly sites: Sites, readonly objectId: string) {}

  /** The value that a page's message stands for. */
  async open(message: string): Promise<unknown> {
    const end = message.indexOf("\n");
    const [held = 0, ...sizes] = message.slice(0, end).split(",").map(Number);
    if (held) {
      const [text, ...bytes] = await this.read(held, sizes);
      const value = unpack({ text: new TextDecoder().decode(text), bytes });
      // Reading a large value takes a while already: others may have their turn before it is worked on.
      await nextTurn();
      return value;
    }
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
      return `0,${sizes.join()}\n${text}${bytes.map((part) => Buffer.from(part.buffer, part.byteOffset, part.byteLength).toString("base64")).join("")}`;
    }
    const held = ++lastHeld;
    await this.write(held, [Buffer.from(text), ...bytes]);
    return `${held}\n`;
  }

  async call<M extends keyof Port>(method: M, ...args: Parameters<Port[M]>): Promise<Awaited<ReturnType<Port[M]>>> {
    const { result, exceptionDetails } = await this.session.send("Runtime.callFunctionOn", {
      objectId: this.objectId,
      functionDeclaration: `function (...args) { return this.${method}(...args); }`,
      arguments: args.map((value) => ({ value })),
      returnByValue: true,
      awaitPromise: true,
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value as Awaited<ReturnType<Port[M]>>;
  }

  /** The browser hands over a blob's bytes itself, several times as quickly as the page's scripts could. */
  private async read(held: number, sizes: number[]): Promise<Uint8Array[]> {
    const { result } = await this.session.send("Runtime.callFunctionOn", {
      objectId: this.objectId,
      functionDeclaration: "function (held) { return this.take(held); }",
      arguments: [{ value: held }],
    });
    const { uuid } = await this.session.send("IO.resolveBlob", { objectId: result.objectId! });
    const handle = `blob:${uuid}`;
    const bytes = Buffer.alloc(sizes.reduce((sum, size) => sum + size, 0));
    for (let at = 0; at < bytes.length; ) {
      const { data, eof } = await this.session.send("IO.read", { handle, size: READ_SLICE });
      at += bytes.write(data, at, "base64");
      if (eof && at < bytes.length) throw new Error("The page's value broke off.");
    }
    await this.session.send("IO.close", { handle });
    await this.session.send("Runtime.releaseObject", { objectId: result.objectId! });
    let end = 0;
    return sizes.map((size) => new Uint8Array(bytes.subarray(end, (end += size))));
  }

  private async write(held: number, parts: Uint8Array[]): Promise<void> {
    const slices: Slice[] = parts.flatMap((bytes, part) =>
      Array.from({ length: Math.ceil(bytes.length / WRITE_SLICE) }, (_, slice) => {
        const start = slice * WRITE_SLICE;
        return { part, start, address: this.sites.publish(bytes.subarray(start, start + WRITE_SLICE)) };
      }),
    );
    try {
      await this.call("load", held, parts.map((part) => part.length), slices);
    } finally {
      for (const { address } of slices) this.sites.withdraw(address);
    }
  }
}
