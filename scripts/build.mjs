// Builds what has changed since the last build: the editor page, then the main process and its render page.
import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readFileSync, readdirSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { ROOT, run, setUp } from "./setup.mjs";

const SHARED = ["package-lock.json", "tsconfig.base.json", "packages/design-format", "packages/bridge"];
const TARGETS = {
  editor: {
    reads: [...SHARED, "canvas-engine", "apps/editor-ui"],
    writes: "apps/editor-ui/dist",
    make: () => run(process.execPath, [join(ROOT, "node_modules/@angular/cli/bin/ng.js"), "build"], { cwd: join(ROOT, "apps/editor-ui") }),
  },
  desktop: {
    reads: [...SHARED, "packages", "canvas-engine", "apps/desktop"],
    writes: "apps/desktop/dist",
    make: async () => (await import(pathToFileURL(join(ROOT, "apps/desktop/build.mjs")).href)).build({ production: true }),
  },
};

const NOT_BUILT = /^(dist|node_modules|tests?|bench|bench-out|\..*|.*\.test\.ts)$/;

export async function build() {
  const fingerprint = fingerprints();
  for (const [name, { reads, writes, make }] of Object.entries(TARGETS)) {
    const stamp = join(ROOT, ".build", name);
    const now = fingerprint(reads);
    if (existsSync(join(ROOT, writes)) && existsSync(stamp) && readFileSync(stamp, "utf8") === now) continue;
    console.log(`Building ${name}…`);
    await make();
    mkdirSync(join(ROOT, ".build"), { recursive: true });
    writeFileSync(stamp, now);
  }
}

/** Sizes and times tell a change without reading every file; the targets share most folders, and each is looked through once. */
function fingerprints() {
  const known = new Map();
  const listing = (path) => {
    if (!known.has(path)) known.set(path, list(path));
    return known.get(path);
  };
  const list = (path) => {
    const info = statSync(ROOT + path);
    if (!info.isDirectory()) return `${path} ${info.size} ${info.mtimeMs}\n`;
    return readdirSync(ROOT + path).sort().filter((name) => !NOT_BUILT.test(name)).map((name) => listing(`${path}/${name}`)).join("");
  };
  return (paths) => createHash("sha256").update(paths.map(listing).join("")).digest("hex");
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) {
  setUp();
  await build();
}
