import { spawn, type ChildProcess } from "node:child_process";
import type { Readable, Writable } from "node:stream";
import { Connection, type Session } from "./connection";

const GONE = "The browser has ended.";

/** A running browser process and the line to it. */
export class Browser {
  readonly connection: Connection;
  readonly exited: Promise<void>;

  private constructor(private readonly process: ChildProcess) {
    const [, , , input, output] = process.stdio as unknown as [null, null, null, Writable, Readable];
    this.connection = new Connection(input, output);
    this.exited = new Promise((resolve) => {
      const end = () => {
        this.connection.end(GONE);
        resolve();
      };
      process.once("exit", end);
      process.once("error", end);
    });
  }

  /** A group of its own keeps Ctrl+C in a terminal from ending the browser before the app has had its say. */
  static start(program: string, args: string[], scratch: string): Browser {
    return new Browser(spawn(program, args, { env: { ...process.env, TMPDIR: scratch, BREAKPAD_DUMP_LOCATION: scratch }, stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"], detached: true }));
  }

  get session(): Session {
    return this.connection.browser;
  }

  async end(): Promise<void> {
    const closed = this.session.send("Browser.close").catch(() => {});
    const timer = setTimeout(() => this.process.kill("SIGKILL"), 3000);
    await closed;
    await this.exited;
    clearTimeout(timer);
  }
}
