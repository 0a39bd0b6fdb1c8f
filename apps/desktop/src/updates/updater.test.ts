/*
 * Drives Updater against a real local HTTP server, with a real tar archive and a key pair made for
 * the run. The installed main.js says "old" and the released one "new", so that one file tells
 * which version is in place. The server answers from a record that tests alter to spoil a feed or
 * an archive. What was requested and which states the page was sent are gathered for comparison.
 */
import { execFileSync } from "node:child_process";
import { createHash, generateKeyPairSync, sign } from "node:crypto";
import { existsSync, mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { UpdateState } from "@wenucraft/bridge";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { App } from "../app";
import { isNewer } from "./feed";
import { Updater } from "./updater";

const { publicKey, privateKey } = generateKeyPairSync("ed25519");
/**
 * The updater picks its archive by this ending, so the name has to follow the system the tests run
 * on.
 */
const archiveName = `wenucraft-2.0.0-${process.platform}-${process.arch}.tar.gz`;

let folder: string;
let installed: string;
let server: Server;
/**
 * Keyed by the name after "/feed/"; a name that isn't in here is answered with 404.
 */
let served: Record<string, Buffer>;
let requests: string[];
let states: UpdateState[];
let app: App;

beforeEach(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  vi.spyOn(console, "warn").mockImplementation(() => {});
  folder = mkdtempSync(join(tmpdir(), "wenu-update-"));
  installed = join(folder, "wenucraft");
  mkdirSync(installed);
  writeFileSync(join(installed, "main.js"), "old");
  mkdirSync(join(folder, "release"));
  writeFileSync(join(folder, "release", "main.js"), "new");
  const archive = execFileSync("tar", ["-czf", "-", "-C", join(folder, "release"), "."]);

  served = { [archiveName]: archive };
  // Writes the feed and its signature into served, which must therefore exist by now.
  offer({ version: "2.0.0", archive });
  requests = [];
  server = createServer((request, response) => {
    const name = (request.url ?? "").replace("/feed/", "");
    requests.push(name);
    const body = served[name];
    response.writeHead(body ? 200 : 404).end(body);
  });
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  // The surplus slashes check that updateFolder cuts them off: left in, the requested names would
  // not match the keys of served.
  process.env["WENU_UPDATE_URL"] = `http://127.0.0.1:${(server.address() as AddressInfo).port}/feed//`;

  states = [];
  // Holds just what these tests need of an App, hence the cast. Version 1.9.0 lies between the
  // offered 2.0.0 and 1.8.9.
  app = {
    description: { name: "wenucraft", version: "1.9.0", wenuUpdates: { url: "", publicKey: publicKey.export({ type: "spki", format: "pem" }) } },
    launch: { mode: null, selfTest: false },
    places: { PACKAGED: true, folder: installed },
    mainWindow: { send: (_channel: string, state: UpdateState) => states.push(state) },
  } as unknown as App;
});
afterEach(() => {
  delete process.env["WENU_UPDATE_URL"];
  vi.restoreAllMocks();
  server.close();
  rmSync(folder, { recursive: true, force: true });
});

/**
 * Signs the exact bytes that are served, and stores the signature as Base64 text, as readFeed
 * expects it. Another key gives a well-formed signature that doesn't fit the app's public key.
 */
function offer({ version, archive, key = privateKey }: { version: string; archive: Buffer; key?: typeof privateKey }): void {
  const sha512 = createHash("sha512").update(archive).digest("base64");
  const feed = Buffer.from(JSON.stringify({ version, files: [{ url: archiveName, size: archive.length, sha512 }] }));
  served["latest.json"] = feed;
  served["latest.json.sig"] = Buffer.from(sign(null, feed, key).toString("base64"));
}

/**
 * check answers while the download is still running, so its outcome has to be waited for.
 */
const settled = (updater: Updater) => vi.waitFor(() => expect(updater.state.status).not.toBe("downloading"));

test("a newer version is fetched behind the answer and takes the installed one's place at the end", async () => {
  const updater = new Updater(app);
  // The second check joins the look that the first one began, so both answer with the same state
  // object and the archive is requested once.
  const [first, second] = await Promise.all([updater.check(), updater.check()]);
  expect(first).toMatchObject({ status: "downloading", version: "2.0.0", progress: 0 });
  expect(second).toBe(first);
  await settled(updater);
  expect(updater.state).toMatchObject({ status: "ready", progress: 100 });
  // The first "downloading" is the offer at 0, the second the progress to 100: an archive this
  // small comes in one chunk.
  expect(states.map(({ status }) => status)).toEqual(["downloading", "downloading", "ready"]);
  expect(requests.filter((name) => name === archiveName)).toHaveLength(1);

  // A finished download leaves the installed folder alone; finish makes the change.
  expect(readFileSync(join(installed, "main.js"), "utf8")).toBe("old");
  await updater.finish();
  expect(readFileSync(join(installed, "main.js"), "utf8")).toBe("new");
  // No archive, staged folder or previous version stays behind.
  expect(readdirSync(folder).sort()).toEqual(["release", "wenucraft"]);
});

// The first three cases fail while the feed is read, the last two during the download. The added
// space leaves the JSON valid, so only the signature can give it away. Zeros of the same length
// pass the size check and fail the hash, and one extra byte exceeds the size.
test.each([
  ["a feed signed by somebody else", () => offer({ version: "2.0.0", archive: served[archiveName]!, key: generateKeyPairSync("ed25519").privateKey }), /not signed/],
  ["a feed changed after it was signed", () => (served["latest.json"] = Buffer.from(`${served["latest.json"]} `)), /not signed/],
  ["no feed", () => delete served["latest.json"], /404/],
  ["another file of the same size", () => (served[archiveName] = Buffer.alloc(served[archiveName]!.length)), /damaged/],
  ["a longer file", () => (served[archiveName] = Buffer.concat([served[archiveName]!, Buffer.from("x")])), /larger/],
])("%s is refused, and the page is told why", async (_, tamper, message) => {
  tamper();
  const updater = new Updater(app);
  await updater.check();
  await settled(updater);
  expect(updater.state).toMatchObject({ status: "idle", error: expect.stringMatching(message) });
  // With the status back at idle, finish has nothing to swap in.
  await updater.finish();
  expect(readFileSync(join(installed, "main.js"), "utf8")).toBe("old");
  expect(existsSync(`${installed}.next`)).toBe(false);
});

test("a check that works takes back the error of the one before; an older version is no update", async () => {
  const feed = served["latest.json"]!;
  delete served["latest.json"];
  const updater = new Updater(app);
  expect((await updater.check()).error).toBeDefined();
  served["latest.json"] = feed;
  offer({ version: "1.8.9", archive: served[archiveName]! });
  // 1.8.9 against 1.9.0 is decided at the second place, 8 - 9 = -1, so nothing is offered and only
  // the error is cleared.
  expect(await updater.check()).toMatchObject({ status: "idle", error: undefined });
});

test("only an installed app that a person started looks for updates", async () => {
  const off = [{ places: { PACKAGED: false } }, { launch: { mode: "smoke", selfTest: false } }, { launch: { mode: null, selfTest: true } }];
  for (const change of off) expect(await new Updater({ ...app, ...change } as App).check()).toEqual({ status: "idle", current: "1.9.0" });
  // The constructor reads this variable, so it has to be set before the Updater is made.
  process.env["WENU_NO_UPDATE"] = "1";
  await new Updater(app).check();
  delete process.env["WENU_NO_UPDATE"];
  expect(requests).toEqual([]);
});

// Parts are compared as numbers: 10 - 9 makes 0.3.10 newer, though as text it would sort before
// 0.3.9. A missing part counts as 0, so 0.3 is older than 0.3.1.
test.each([
  ["0.3.10", "0.3.9", true],
  ["1.0.0", "0.9.9", true],
  ["0.3.9", "0.3.9", false],
  ["0.3", "0.3.1", false],
])("%s after %s: %s", (version, than, newer) => expect(isNewer(version, than)).toBe(newer));
