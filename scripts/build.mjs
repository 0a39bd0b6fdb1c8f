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

export async function build() {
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

/** Sizes and times tell a change without reading every file. */
function fingerprint(paths) {
  const hash = createHash("sha256");
  const visit = (path) => {
    const info = statSync(join(ROOT, path));
    if (!info.isDirectory()) return void hash.update(`${path} ${info.size} ${info.mtimeMs}\n`);
    for (const name of readdirSync(join(ROOT, path)).sort()) {
      if (!/^(dist|node_modules|tests?|bench|bench-out|\..*)$/.test(name)) visit(join(path, name));
    }
  };
  paths.forEach(visit);
  return hash.digest("hex");
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) {
  setUp();
  await build();
}
