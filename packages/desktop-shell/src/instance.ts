import { createHash, randomBytes } from "node:crypto";
import { mkdirSync, readFileSync, realpathSync, writeFileSync } from "node:fs";
import { connect, createServer, type Server, type Socket } from "node:net";
import { join } from "node:path";
import { socketNamed } from "./platform/socket";
import type { ClaimInstance } from "./types";

const SECRET_FILE = ".instance";

/** The system frees the socket's name when its process ends, however it ends: no lock can be left behind. */
export const claimInstance: ClaimInstance = async (folder, args, { quiet = false } = {}) => {
  mkdirSync(folder, { recursive: true });
  const path = realpathSync(folder);
  const address = socketNamed(createHash("sha256").update(path).digest("hex"));
  const secret = secretOf(path);
  const listeners = new Set<(args: string[]) => void>();
  const missed: string[][] = [];

  const server = await listen(address, async (socket) => {
    const started = startOf(await readAll(socket), secret);
    if (!started) return;
    if (listeners.size === 0) missed.push(started);
    for (const listener of listeners) listener(started);
  });
  if (!server) {
    if (!quiet) await tell(address, JSON.stringify({ secret, args }));
    return null;
  }
  return {
    onSecondStart(listener) {
      listeners.add(listener);
      missed.splice(0).forEach(listener);
    },
    release: () => void server.close(),
  };
};

/** Only who can read the folder may speak to its process. */
function secretOf(folder: string): string {
  const file = join(folder, SECRET_FILE);
  try {
    writeFileSync(file, randomBytes(16).toString("hex"), { flag: "wx", mode: 0o600 });
  } catch (error) {
    // An earlier start has written it.
    if ((error as NodeJS.ErrnoException).code !== "EEXIST") throw error;
  }
  return readFileSync(file, "utf8");
}

function listen(address: string, hear: (socket: Socket) => Promise<void>): Promise<Server | null> {
  return new Promise((resolve, reject) => {
    const server = createServer((socket) => void hear(socket).catch(() => {}));
    server.once("error", (error: NodeJS.ErrnoException) => (error.code === "EADDRINUSE" ? resolve(null) : reject(error)));
    server.listen(address, () => {
      server.unref();
      resolve(server);
    });
  });
}

async function readAll(socket: Socket): Promise<string> {
  let text = "";
  for await (const chunk of socket.setEncoding("utf8")) text += chunk;
  return text;
}

function startOf(message: string, secret: string): string[] | null {
  try {
    const { secret: given, args } = JSON.parse(message) as { secret: string; args: string[] };
    return given === secret && Array.isArray(args) ? args.map(String) : null;
  } catch {
    return null;
  }
}

function tell(address: string, message: string): Promise<void> {
  return new Promise((resolve) => {
    const socket = connect(address, () => socket.end(message));
    socket.once("close", () => resolve());
    // The other process may be ending: then there is no window to bring forward.
    socket.once("error", () => resolve());
  });
}
