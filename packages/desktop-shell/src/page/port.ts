import type { ShowMenu } from "./menu";
import type { ShowMessageBox } from "./message-box";
import type { Parcel, parcels } from "./values";

/** What the shell may do in a page, held by reference: the page's own scripts can't reach it. */
export interface Port extends Drawn {
  /** A value as a message: its parts' sizes, then the parts, or the number under which larger ones wait to be read. */
  pack(value: unknown): string;
  /** The parts of a large value, one after the other. */
  take(held: number): Blob;
  /** Fetches the parts of a message that is too large to arrive at once. */
  load(held: number, sizes: number[], slices: Slice[]): Promise<void>;
  settle(request: number, message: string, failed: boolean): void;
  emit(channel: string, message: string): void;
  file(request: number): File | undefined;
}

/** What the shell draws over the page of a visible window. */
export interface Drawn {
  messageBox: ShowMessageBox;
  menu: ShowMenu;
  /** Keeps the page waiting while a dialog of the system is open. */
  wait(on: boolean): void;
  /** Opens the colour chooser of the last swatch again. */
  chooser(): void;
}

export interface Slice {
  part: number;
  start: number;
  address: string;
}

export type PageNews = "link" | "menu" | "key" | "wait" | "background" | "chooser";

export interface PortClient {
  request(channel: string, args: unknown[]): Promise<unknown>;
  /** The disk path of a dropped or chosen file. */
  pathOf(file: File): Promise<string>;
  subscribe(channel: string, listener: (payload: unknown) => void): () => void;
  /** Tells of what happened in the page: a link that leads out of it, a key or a click that is the shell's. */
  tell(what: PageNews, detail: string): void;
  draws(drawn: Drawn): void;
}

/** Runs in pages, as text: it may use nothing from outside itself. */
export function installPort({ pack, unpack }: ReturnType<typeof parcels>, names: { binding: string; port: string }, inline: number): PortClient {
  interface Base64Array extends Uint8Array {
    toBase64(): string;
  }
  const { fromBase64 } = Uint8Array as unknown as { fromBase64(text: string): Uint8Array };
  const load = globalThis.fetch;
  const PageBlob = globalThis.Blob;
  const scope = globalThis as unknown as Record<string, unknown>;
  const call = scope[names.binding] as ((message: string) => void) | undefined;
  delete scope[names.binding];

  let last = 0;
  const outgoing = new Map<number, Uint8Array[]>();
  const incoming = new Map<number, Uint8Array[]>();
  const requests = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  const files = new Map<number, File>();
  const listeners = new Map<string, Set<{ listener: (payload: unknown) => void }>>();

  function open(message: string): unknown {
    const [head = "", body = ""] = split(message);
    const [held = 0, ...sizes] = head.split(",").map(Number);
    const parts = incoming.get(held);
    incoming.delete(held);
    if (parts) return unpack({ text: new TextDecoder().decode(parts[0]), bytes: parts.slice(1) });
    let at = sizes[0] ?? 0;
    const parcel: Parcel = { text: body.slice(0, at), bytes: [] };
    for (const size of sizes.slice(1)) {
      const end = at + 4 * Math.ceil(size / 3);
      parcel.bytes.push(fromBase64.call(Uint8Array, body.slice(at, end)));
      at = end;
    }
    return unpack(parcel);
  }

  function split(message: string): [string, string] {
    const end = message.indexOf("\n");
    return [message.slice(0, end), message.slice(end + 1)];
  }

  const port: Omit<Port, keyof Drawn> = {
    pack(value) {
      const { text, bytes } = pack(value);
      const sizes = [text.length, ...bytes.map((part) => part.length)];
      if (sizes.reduce((sum, size) => sum + size) <= inline) {
        return `0,${sizes.join()}\n${text}${bytes.map((part) => (part as Base64Array).toBase64()).join("")}`;
      }
      const parts = [new TextEncoder().encode(text), ...bytes];
      outgoing.set(++last, parts);
      return `${last},${parts.map((part) => part.length).join()}\n`;
    },
    take(held) {
      const parts = outgoing.get(held);
      outgoing.delete(held);
      return new PageBlob(parts as BlobPart[] | undefined, { type: "application/octet-stream" });
    },
    async load(held, sizes, slices) {
      const parts = sizes.map((size) => new Uint8Array(size));
      for (const { part, start, address } of slices) parts[part]?.set(new Uint8Array(await (await load(address)).arrayBuffer()), start);
      incoming.set(held, parts);
    },
    settle(request, message, failed) {
      const waiting = requests.get(request);
      requests.delete(request);
      files.delete(request);
      const value = open(message);
      if (failed) waiting?.reject(new Error(String(value)));
      else waiting?.resolve(value);
    },
    emit(channel, message) {
      const payload = open(message);
      for (const { listener } of [...(listeners.get(channel) ?? [])]) {
        try {
          listener(payload);
        } catch (error) {
          reportError(error);
        }
      }
    },
    file: (request) => files.get(request),
  };
  Object.defineProperty(scope, names.port, { value: port, configurable: true });

  function send(kind: string, prepare: (request: number) => string): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const request = ++last;
      const message = prepare(request);
      requests.set(request, { resolve, reject });
      call?.(`${request} ${kind}\n${message}`);
    });
  }

  return {
    request: (channel, args) => send(`request ${channel}`, () => port.pack(args)),
    pathOf: (file) =>
      send("path", (request) => {
        files.set(request, file);
        return "";
      }) as Promise<string>,
    draws: (drawn) => void Object.assign(port, drawn),
    tell: (what, detail) => call?.(`0 ${what} ${detail}\n`),
    subscribe(channel, listener) {
      // An entry of its own, so that a listener attached twice is detached once.
      const entry = { listener };
      const set = listeners.get(channel) ?? new Set();
      listeners.set(channel, set.add(entry));
      return () => void set.delete(entry);
    },
  };
}
