// Prints what has been promised of speed and size, each as a ratio taken in this run. An argument picks files by name.
import { mkdirSync, readFileSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { build } from "./build.mjs";
import { startDisplay } from "./display.mjs";
import { ROOT, setUp } from "./setup.mjs";

/** Rooms whose benchmarks run in a page; the others run in Node.js. */
const IN_PAGE = ["canvas-engine", "apps/editor-ui"];
const ROOMS = ["packages/vault", "packages/desktop-shell", "apps/desktop", ...IN_PAGE];

/** Served from the built files: no request leaves this computer. */
const SCREENS = "http://screens.localhost/";

const pick = process.argv[2] ?? "";
setUp({ forTests: true });
// Installed only now.
const { build: bundle } = await import("esbuild");
const { chromium } = await import("playwright");
await build();

const display = await startDisplay();
process.env.DISPLAY = display.display;
let over = 0;
try {
  for (const room of ROOMS) {
    for (const file of benches(room)) {
      if (!file.includes(pick)) continue;
      console.log(`\n${file}`);
      const rows = IN_PAGE.includes(room) ? await inPage(file) : await inNode(file);
      rows.forEach(print);
    }
  }
} finally {
  display.stop();
}
console.log(over === 0 ? "\nEvery figure is within its limit." : `\n${over} over the limit.`);
process.exit(0);

function benches(room) {
  try {
    return readdirSync(join(ROOT, room, "bench")).filter((name) => name.endsWith(".ts")).map((name) => `${room}/bench/${name}`);
  } catch {
    return [];
  }
}

async function inNode(file) {
  const out = join(ROOT, ".build/bench", `${file.replaceAll("/", "-")}.mjs`);
  mkdirSync(join(ROOT, ".build/bench"), { recursive: true });
  await bundle({ entryPoints: [join(ROOT, file)], bundle: true, platform: "node", format: "esm", packages: "external", alias: sources(), outfile: out, logLevel: "error" });
  return (await import(pathToFileURL(out).href)).bench();
}

/** The workspace's own packages are TypeScript: they are bundled, all others stay outside. */
function sources() {
  const folders = ["packages/design-format", "packages/package-io", "packages/vault", "packages/bridge", "packages/desktop-shell", "canvas-engine"];
  return Object.fromEntries(folders.flatMap((folder) => {
    const { name, exports } = JSON.parse(readFileSync(join(ROOT, folder, "package.json"), "utf8"));
    return Object.entries(exports).map(([path, file]) => [join(name, path), join(ROOT, folder, file)]);
  }));
}

async function inPage(file) {
  const { outputFiles } = await bundle({ entryPoints: [join(ROOT, file)], bundle: true, platform: "browser", format: "iife", globalName: "benchmark", write: false, logLevel: "error", tsconfigRaw: { compilerOptions: { experimentalDecorators: true } } });
  const browser = await chromium.launch({ executablePath: process.env.WENU_CHROMIUM ?? "/usr/bin/chromium", args: ["--disable-gpu", "--disable-background-networking"] });
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 880 } });
    await page.route(`${SCREENS}**`, serveScreens);
    await page.goto(SCREENS);
    await page.addScriptTag({ content: outputFiles[0].text });
    return await page.evaluate("benchmark.bench()");
  } finally {
    await browser.close();
  }
}

/** The built screens load their parts from beside them; the page itself is empty. */
function serveScreens(route) {
  const path = new URL(route.request().url()).pathname;
  return path === "/" ? route.fulfill({ contentType: "text/html", body: "<!doctype html><body>" }) : route.fulfill({ path: join(ROOT, "apps/editor-ui/dist/browser", path) });
}

function print({ name, ratio, value, limit, unit }) {
  const measured = ratio ?? value;
  const ok = measured <= limit;
  if (!ok) over += 1;
  const suffix = unit ? ` ${unit}` : " ×";
  console.log(`  ${ok ? "✓" : "✗"} ${measured.toFixed(2).padStart(8)}${suffix}  (at most ${limit}${suffix})  ${name}`);
}
