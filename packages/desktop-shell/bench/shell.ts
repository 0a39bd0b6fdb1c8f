/*
 * Measures how long a request takes through the shell's bridge, and how its picture loading
 * compares with a plain HTTP server read by a separately launched Chromium. Both sides serve the
 * same files from one temporary folder. The shell encodes those pictures itself, so it has to run
 * before they can be written. Each result comes with its limit, as a time in milliseconds or as a
 * ratio of medians.
 */
import { randomFillSync } from "node:crypto";
import { once } from "node:events";
import { createReadStream, mkdtempSync, rmSync, statSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright";
import { createShell, type Shell } from "../src";

const ROUNDS = 9;

/** Measures in a page; the sides take turns, so that a busy moment meets them all. */
type Evaluate = (script: string) => Promise<number>;

export async function bench() {
  const folder = mkdtempSync(join(tmpdir(), "shell-bench-"));
  // Shared by the server and the app scheme, so that both sides send the same headers and read
  // files in the same way.
  const answer = (url: string) => {
    const file = join(folder, new URL(url, "http://files").pathname);
    return { headers: { "content-type": "image/png", "content-length": String(statSync(file).size), "access-control-allow-origin": "*" }, body: createReadStream(file) };
  };
  const server = createServer(({ url = "" }, response) => {
    // A browser may ask for this icon unprompted, and statSync would throw because the folder has
    // no such file.
    if (url === "/favicon.ico") return void response.writeHead(404).end();
    const { headers, body } = answer(url);
    response.writeHead(200, headers);
    body.pipe(response);
  }).listen(0, "127.0.0.1");
  // Port 0 lets the system choose, so the address can be read only once the server listens.
  await once(server, "listening");
  const shell = await createShell({
    appId: "shellbench", appName: "", version: "", userDataDir: folder,
    schemes: { app: ({ url }) => ({ status: 200, ...answer(url) }) },
  });
  const browser = await chromium.launch({ executablePath: process.env["WENU_CHROMIUM"] ?? "/usr/bin/chromium", args: ["--headless=new"] });
  try {
    // Noise can't be packed: a pixel takes three bytes.
    const cover = await picture(shell, 158);
    for (let number = 0; number < 60; number += 1) writeFileSync(join(folder, `${number}.png`), cover);
    // At three bytes a pixel, 3055 squared gives about 28 MB, and the 158 squared of the covers
    // about 75 KB.
    writeFileSync(join(folder, "large.png"), await picture(shell, 3055));

    const window = await shell.createWindow({
      visible: false, width: 800, height: 600,
      bridge: { global: "app", methods: { ask: "ask" }, events: {}, handle: (_channel, [value]) => value },
    });
    await window.loadHtml("");
    const page = await browser.newPage();
    // Opening a file of the server first makes the relative addresses used later resolve against
    // it.
    await page.goto(`http://127.0.0.1:${(server.address() as AddressInfo).port}/0.png`);
    const ours: Evaluate = (script) => window.evaluate(script);
    const plain: Evaluate = (script) => page.evaluate(script);
    const covers = Array.from({ length: 60 }, (_, number) => `${number}.png`);
    return [
      { name: "a request through the bridge and back, beyond an empty script", value: await request(ours, (script) => window.evaluate(script)), limit: 2, unit: "ms" },
      { name: "sixty covers of 75 KB, against a plain HTTP server", ratio: await loading(ours, plain, covers), limit: 2 },
      { name: "a picture of 28 MB, against a plain HTTP server", ratio: await loading(ours, plain, ["large.png"]), limit: 4 },
    ];
  } finally {
    // The shell keeps its user data in the folder, so it has to end before the folder is removed.
    await Promise.all([shell.dispose(), browser.close()]);
    server.close();
    rmSync(folder, { recursive: true, force: true });
  }
}

async function request(page: Evaluate, empty: (script: string) => Promise<unknown>): Promise<number> {
  const asked: number[] = [];
  const evaluated: number[] = [];
  for (let round = 0; round < 300; round += 1) {
    asked.push(await page(`(async (start) => (await app.ask({ id: "card" }), performance.now() - start))(performance.now())`));
    const start = performance.now();
    await empty("");
    evaluated.push(performance.now() - start);
  }
  // The request is timed inside the page, the empty script from here. The difference of the
  // medians can fall below zero through noise and is then reported as 0.
  return Math.max(0, median(asked) - median(evaluated));
}

async function loading(ours: Evaluate, plain: Evaluate, files: string[]): Promise<number> {
  const times = { ours: [] as number[], plain: [] as number[] };
  for (let round = 0; round <= ROUNDS; round += 1) {
    // One side finishes before the other starts, so they don't compete. The round in each address
    // makes it new, so that no picture comes from an earlier round's cache.
    const [a, b] = [await ours(show("app://files/", files, round)), await plain(show("/", files, round))];
    // The first round warms both up.
    if (round === 0) continue;
    times.ours.push(a);
    times.plain.push(b);
  }
  // A ratio of 1 means equally fast, 2 that the shell took twice as long.
  return median(times.ours) / median(times.plain);
}

/** How long a page takes until it could paint these pictures. */
const show = (base: string, files: string[], round: number) => `(async () => {
  const start = performance.now();
  document.body.innerHTML = ${JSON.stringify(files.map((file) => `<img src="${base}${file}?${round}">`).join(""))};
  await Promise.all([...document.images].map((image) => image.decode()));
  return performance.now() - start;
})()`;

async function picture(shell: Shell, side: number): Promise<Uint8Array> {
  const rgba = randomFillSync(new Uint8Array(side * side * 4));
  // Full opacity leaves three random bytes a pixel; a constant fourth one packs to almost nothing.
  for (let at = 3; at < rgba.length; at += 4) rgba[at] = 255;
  return shell.images.encodePng({ width: side, height: side, rgba });
}

/**
 * Sorts the caller's list in place, and for an even count takes the upper of the two middle
 * values: index 150 of 300.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]!;
