// Fills a new library folder with example designs: npm run seed -- <folder>
import { existsSync, mkdirSync, readdirSync } from "node:fs";
import { join, resolve } from "node:path";
import { pathToFileURL } from "node:url";
import { build as buildApp } from "./build.mjs";
import { ROOT, setUp } from "./setup.mjs";

const folder = process.argv[2];
if (!folder) {
  console.error("Name the folder for the new library: npm run seed -- <folder>");
  process.exit(1);
}
const library = resolve(process.env.INIT_CWD ?? ".", folder);
if (existsSync(library) && readdirSync(library).length > 0) {
  console.error(`${library} is not empty.`);
  process.exit(1);
}
setUp();
// The app draws the covers.
await buildApp();
const { build } = await import("esbuild");
// Beside its sources, since it reads its drawings by their place.
const out = join(ROOT, "apps/seed/dist/seed.mjs");
await build({
  entryPoints: [join(ROOT, "apps/seed/src/index.ts")],
  outfile: out,
  bundle: true,
  platform: "node",
  format: "esm",
  external: ["better-sqlite3", "fontkit", "adm-zip"],
  logLevel: "error",
});
mkdirSync(library, { recursive: true });
await (await import(pathToFileURL(out).href)).seed(library);
console.log(`The library is ready. Open it with: npm start -- --vault=${library}`);
