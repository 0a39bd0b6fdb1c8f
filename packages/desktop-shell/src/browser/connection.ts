import type { Readable, Writable } from "node:stream";
import type { ProtocolMapping } from "devtools-protocol/types/protocol-mapping";
import { decode, encode, messageLength } from "./cbor";

type Commands = ProtocolMapping.Commands;
type Events = ProtocolMapping.Events;
type EventOf<E extends keyof Events> = Events[E] extends [infer Params] ? Params : undefined;

/** The protocol's types describe its text form, in which bytes are base64 text; here they travel as they are. */
export const bytesToSend = (bytes: Uint8Array) => bytes as unknown as string;
export const bytesReceived = (value: string) => new Uint8Array(value as unknown as Buffer);

type Listener = (event: never) => void;

interface Message {
  id?: number;
  method?: string;
  params?: unknown;
  result?: unknown;
  error?: { message: string; data?: string };
  sessionId?: string;
}

interface Pending {
  resolve(result: unknown): void;
  reject(error: Error): void;
}

/** The DevTools protocol over a pair of pipes. */
export class Connection {
  /** The browser itself; every page and worker has a session of its own. */
  readonly browser = new Session(this, "");
  private readonly sessions = new Map<string, Session>([["", this.browser]]);
  private received: Buffer[] = [];
  private awaited = 0;
  private lastId = 0;
  private ended: string | null = null;

  constructor(private readonly output: Writable, input: Readable) {
    input.on("data", (chunk: Buffer) => this.read(chunk));
    // A browser that is gone is reported by its process; a write that was under way isn't an error of its own.
    output.on("error", () => {});
    input.on("error", () => {});
  }

  session(id: string): Session {
    let session = this.sessions.get(id);
    if (!session) this.sessions.set(id, (session = new Session(this, id)));
    return session;
  }

  /** Every call still waiting, and every later one, fails with this reason. */
  end(reason: string): void {
    this.ended ??= reason;
    for (const session of this.sessions.values()) session.end(reason);
  }

  write(session: Session, method: string, params: unknown): number {
    if (this.ended) throw new Error(this.ended);
    const id = ++this.lastId;
    this.output.cork();
    for (const part of encode({ id, method, params, sessionId: session.id || undefined })) this.output.write(part);
    this.output.uncork();
    return id;
  }

  private read(chunk: Buffer): void {
    this.received.push(chunk);
    this.awaited -= chunk.length;
    // Joining at every chunk of a long message would copy its beginning again and again.
    if (this.awaited > 0) return;
    let rest = this.received.length === 1 ? chunk : Buffer.concat(this.received);
    let length = messageLength(rest);
    while (length !== null && length <= rest.length) {
      this.dispatch(decode(rest.subarray(0, length)) as Message);
      rest = rest.subarray(length);
      length = messageLength(rest);
    }
    this.received = rest.length > 0 ? [rest] : [];
    this.awaited = length === null ? 0 : length - rest.length;
  }

  private dispatch(message: Message): void {
    const session = this.sessions.get(message.sessionId ?? "");
    if (message.id !== undefined) session?.settle(message.id, message.result, message.error);
    else if (message.method) session?.emit(message.method, message.params);
    if (message.method === "Target.detachedFromTarget") {
      const { sessionId } = message.params as { sessionId: string };
      this.sessions.get(sessionId)?.end("The page is gone.");
      this.sessions.delete(sessionId);
    }
  }
}

export class Session {
  private readonly pending = new Map<number, Pending>();
  private readonly listeners = new Map<string, Set<Listener>>();
  private ended: string | null = null;
  /** Awaited events count downwards, beside the calls' numbers. */
  private waits = 0;

  constructor(private readonly connection: Connection, readonly id: string) {}

  send<M extends keyof Commands>(method: M, ...[params]: Commands[M]["paramsType"]): Promise<Commands[M]["returnType"]> {
    return new Promise((resolve, reject) => {
      if (this.ended) throw new Error(this.ended);
      this.pending.set(this.connection.write(this, method, params), { resolve: resolve as Pending["resolve"], reject });
    });
  }

  on<E extends keyof Events>(event: E, listener: (event: EventOf<E>) => void): () => void {
    const set = this.listeners.get(event) ?? new Set();
    this.listeners.set(event, set.add(listener as Listener));
    return () => set.delete(listener as Listener);
  }

  /** Waits for the first event that passes the test; fails as a call does when the page or the browser ends. */
  next<E extends keyof Events>(event: E, test: (event: EventOf<E>) => boolean): Promise<EventOf<E>> {
    return new Promise((resolve, reject) => {
      if (this.ended) throw new Error(this.ended);
      const waiting = --this.waits;
      const stop = this.on(event, (params) => {
        if (!test(params)) return;
        stop();
        this.pending.delete(waiting);
        resolve(params);
      });
      this.pending.set(waiting, { resolve: () => {}, reject: (error) => (stop(), reject(error)) });
    });
  }

  /** Rejects what is waiting; a page that crashed can be loaded again, so later calls are sent. */
  rejectPending(reason: string): void {
    const waiting = [...this.pending.values()];
    this.pending.clear();
    for (const { reject } of waiting) reject(new Error(reason));
  }

  end(reason: string): void {
    this.ended ??= reason;
    this.rejectPending(reason);
  }

  settle(id: number, result: unknown, error: Message["error"]): void {
    const call = this.pending.get(id);
    this.pending.delete(id);
    if (error) call?.reject(new Error(error.data ? `${error.message}: ${error.data}` : error.message));
    else call?.resolve(result);
  }

  emit(event: string, params: unknown): void {
    for (const listener of [...(this.listeners.get(event) ?? [])]) listener(params as never);
  }
}
