// Bundles the main process and the page that draws exports.
import { readFile, rm, writeFile } from "node:fs/promises";
import { basename, join } from "node:path";
import { fileURLToPath } from "node:url";
import { build as bundle } from "esbuild";

const HERE = fileURLToPath(new URL(".", import.meta.url));
const RENDERER = join(HERE, "src/renderer");
const DIST = join(HERE, "dist");

/** Native code and what loads files of its own stay outside the bundle. */
const EXTERNAL = ["better-sqlite3", "fontkit"];

/** What reads fonts unpacks tables as soon as it is imported: a dictionary for WOFF2 files, and the letters of many scripts. Here, not before they are asked for. */
const unpackLate = {
  name: "unpack-late",
  setup({ onLoad }) {
    onLoad({ filter: /brotli[/\\]decompress\.js$/ }, () => ({ contents: 'export const decompress = (bytes) => require("./dec/decode.js").decompress(bytes);' }));
    onLoad({ filter: /unicode-trie[/\\]index\.js$/ }, async ({ path }) => ({
      contents: `${(await readFile(path, "utf8")).replace("export { UnicodeTrie };", "")}
        class Packed { constructor(data) { this.data = data; } get(code) { return (this.trie ??= new UnicodeTrie(this.data)).get(code); } }
        export { Packed as UnicodeTrie };`,
    }));
  },
};

/** Answers the packages that the main process needs beside its bundle, and of what both bundles were made. */
export async function build({ production = true, outdir = DIST } = {}) {
  const shared = { bundle: true, minify: production, sourcemap: production ? false : "linked", logLevel: "warning" };
  await rm(outdir, { recursive: true, force: true });
  const [main, renderer] = await Promise.all([
    bundle({
      ...shared,
      // The app's own checks name the lines that they come from; a packaged copy has no use for them.
      sourcemap: outdir === DIST ? "linked" : false,
      metafile: true,
      entryPoints: [join(HERE, "src/main.ts")],
      outfile: join(outdir, "main.js"),
      platform: "node",
      format: "esm",
      target: "node20",
      external: EXTERNAL,
      // Some packages of the bundle still call `require`.
      banner: { js: 'import { createRequire } from "node:module"; const require = createRequire(import.meta.url);' },
    }),
    buildRenderer(shared, join(outdir, "renderer")),
  ]);
  const imported = Object.values(main.metafile.outputs).flatMap(({ imports }) => imports.map(({ path }) => path));
  return { packages: EXTERNAL.filter((name) => imported.includes(name)), made: [main.metafile, renderer] };
}

async function buildRenderer(shared, outdir) {
  const { metafile } = await bundle({
    ...shared,
    metafile: true,
    entryPoints: [join(RENDERER, "renderer.ts")],
    // The shell lets a page keep compiled scripts whose names change with their content.
    entryNames: "[name]-[hash]",
    outdir,
    platform: "browser",
    // What only some exports need is loaded when it is asked for: the page is loaded anew for each page of a design.
    format: "esm",
    splitting: true,
    target: "chrome120",
    plugins: [unpackLate],
    tsconfigRaw: { compilerOptions: { experimentalDecorators: true } },
  });
  const [script, { imports }] = Object.entries(metafile.outputs).find(([, { entryPoint }]) => entryPoint?.endsWith("renderer.ts"));
  // Known from the start, what the script imports is there when it has been read.
  const preloads = imports.filter(({ kind }) => kind === "import-statement").map(({ path }) => `<link rel="modulepreload" href="${basename(path)}" />\n    `);
  const page = await readFile(join(RENDERER, "index.html"), "utf8");
  await writeFile(join(outdir, "index.html"), page.replace("renderer.js", basename(script)).replace("<script", `${preloads.join("")}<script`));
  return metafile;
}
