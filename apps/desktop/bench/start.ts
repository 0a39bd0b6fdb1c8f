/*
 * Times a start from the command line until the library is painted, against the same browser
 * engine with an empty window. Both run on a virtual screen, and "painted" means that enough
 * sampled pixels have the colour of a card. Programs take turns: each is ended, and its colour has
 * to vanish, before the next one starts. The library is filled and its vault closed before the
 * first start.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { performance } from "node:perf_hooks";
import { Vault } from "@wenucraft/vault";
import { writeProfile } from "../src/profile";

/** The frames of the library's cards, in the light theme, which a desktop without settings gets. */
const CARD = 0xf7f8fa;
/** Of one pixel in sixteen. */
const ENOUGH = 3_000;
const ROUNDS = 5;

export async function bench() {
  const folder = mkdtempSync(join(tmpdir(), "wenu-start-"));
  const screen = await Screen.open(folder);
  try {
    const library = join(folder, "library");
    const vault = Vault.open(library);
    for (let i = 1; i <= 60; i += 1) vault.createDesign({ name: `Card ${i}`, width: 500, height: 700 });
    // Closed before the app starts, which opens the same library from a process of its own.
    vault.close();
    writeProfile(library, { userId: "local_1", displayName: "Mia", provider: "local-profile" });

    // `%23` stands for "#", which would otherwise begin the address's fragment and cut the colour
    // off. The empty page has the colour that is looked for, so both programs are judged by the
    // same test.
    const page = `data:text/html,<body style="background:%23${CARD.toString(16)}">`;
    // Chromium refuses to start as root with its sandbox on.
    const browser = [`--user-data-dir=${join(folder, "browser")}`, "--no-first-run", ...(process.getuid?.() === 0 ? ["--no-sandbox", "--test-type"] : []), `--app=${page}`];
    const times: [number[], number[]] = [[], []];
    // Runs six rounds for `ROUNDS` of 5, as round 0 isn't kept.
    for (let round = 0; round <= ROUNDS; round += 1) {
      const [app, empty] = [await screen.timeOf("npm", ["start", "--", `--vault=${library}`]), await screen.timeOf("chromium", browser)];
      // The first round fills caches and profiles.
      if (round > 0) times.forEach((list, index) => list.push([app, empty][index]!));
    }
    // Index 2 of five sorted times, the middle one.
    const [app, empty] = times.map((list) => list.sort((a, b) => a - b)[ROUNDS >> 1]!) as [number, number];
    return [{ name: `from npm start to a painted library (${Math.round(app)} ms), against an empty window of the browser alone`, ratio: app / empty, limit: 3 }];
  } finally {
    // The server goes first, since its screen file lies in the folder that is removed next.
    await screen.close();
    rmSync(folder, { recursive: true, force: true });
  }
}

/** A virtual screen whose pixels lie in a file, so that looking at them costs nothing. */
class Screen {
  private constructor(private readonly server: ChildProcess, private readonly folder: string, private readonly display: string) {}

  static async open(folder: string): Promise<Screen> {
    // The server picks a free display itself and writes its number to descriptor 3, the fourth
    // entry of `stdio`. That number arrives once it can be connected to.
    const server = spawn("Xvfb", ["-displayfd", "3", "-fbdir", folder, "-screen", "0", "1280x880x24", "-nolisten", "tcp"], { stdio: ["ignore", "ignore", "ignore", "pipe"] });
    const [number] = await once(server.stdio[3]!, "data") as [Buffer];
    return new Screen(server, folder, `:${String(number).trim()}`);
  }

  /** Milliseconds from starting a program until it has painted; it is ended then. */
  async timeOf(program: string, args: string[]): Promise<number> {
    const start = performance.now();
    // Detached, the program leads a process group of its own, so the negative id below reaches
    // what it has started as well, such as the app behind npm.
    const child = spawn(program, args, { env: { ...process.env, DISPLAY: this.display, TMPDIR: this.folder, XDG_CONFIG_HOME: join(this.folder, "settings") }, stdio: "ignore", detached: true });
    while (this.painted() < ENOUGH) {
      if (performance.now() - start > 60_000) throw new Error(`${program} painted nothing.`);
      await new Promise((done) => setTimeout(done, 5));
    }
    const time = performance.now() - start;
    process.kill(-child.pid!, "SIGTERM");
    // Pixels left by this program would end the next timing at once, so the colour has to be gone
    // first.
    while (this.painted() > 0) await new Promise((done) => setTimeout(done, 50));
    await new Promise((done) => setTimeout(done, 500));
    return time;
  }

  private painted(): number {
    const file = readFileSync(join(this.folder, "Xvfb_screen0"));
    // The file has the XWD format: a header whose length stands in its first four bytes, then
    // colour entries of 12 bytes each, whose count stands at byte 76. The pixels follow.
    const pixels = file.subarray(file.readUInt32BE(0) + file.readUInt32BE(76) * 12);
    let count = 0;
    // Pixels take four bytes, so a step of 64 looks at one in sixteen, and 3,000 hits stand for
    // about 48,000 pixels. The mask drops the byte that holds no colour.
    for (let at = 0; at + 4 <= pixels.length; at += 64) if ((pixels.readUInt32LE(at) & 0xffffff) === CARD) count += 1;
    return count;
  }

  async close(): Promise<void> {
    this.server.kill();
    // The listener is added in the same turn as the signal is sent, so the exit can't be missed.
    await once(this.server, "exit");
  }
}
