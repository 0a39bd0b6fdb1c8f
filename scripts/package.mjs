// Makes the folder that an installed copy consists of, and, given the key that updates are signed with, a release of it:
//   WENU_RELEASE_KEY=<private Ed25519 key in PEM> npm run package
import { createHash, createPrivateKey, createPublicKey, sign } from "node:crypto";
import { chmodSync, copyFileSync, cpSync, existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { basename, join } from "node:path";
import { pathToFileURL } from "node:url";
import { build } from "./build.mjs";
import { noticesOf, packagesIn } from "./notices.mjs";
import { ROOT, run, setUp } from "./setup.mjs";

const DESKTOP = join(ROOT, "apps/desktop");
const EDITOR = join(ROOT, "apps/editor-ui");
const OUT = join(ROOT, "dist/wenucraft");
const RELEASE = join(ROOT, "dist/release");

setUp();
await build();

const keyFile = process.env.WENU_RELEASE_KEY;
const key = keyFile ? createPrivateKey(readFileSync(keyFile)) : null;
const { name, version, wenuUpdates } = JSON.parse(readFileSync(join(DESKTOP, "package.json"), "utf8"));

rmSync(OUT, { recursive: true, force: true });
const { build: buildDesktop } = await import(pathToFileURL(join(DESKTOP, "build.mjs")).href);
const { packages, made } = await buildDesktop({ production: true, outdir: OUT });
cpSync(join(EDITOR, "dist/browser"), join(OUT, "editor"), { recursive: true });
cpSync(join(DESKTOP, "assets"), join(OUT, "assets"), { recursive: true, filter: (path) => !path.endsWith("sources") });
/** By name, the folders that packages were copied from. */
const copied = new Map();
for (const wanted of packages) copyPackage(wanted, join(DESKTOP, "node_modules"));
writeFileSync(join(OUT, "package.json"), JSON.stringify({
  name, version, type: "module",
  wenuUpdates: { ...wenuUpdates, publicKey: key ? createPublicKey(key).export({ type: "spki", format: "pem" }) : undefined },
}, null, 2));
addRuntime();
writeNotices();
console.log(`Packaged ${OUT}`);
if (key) release();

/** Native code runs only with the Node.js that it was compiled for: the copy brings its own. */
function addRuntime() {
  copyFileSync(process.execPath, join(OUT, "node"));
  writeFileSync(join(OUT, "wenucraft"), '#!/bin/sh\nhere=$(dirname "$(readlink -f "$0")")\nexec "$here/node" "$here/main.js" "$@"\n');
  chmodSync(join(OUT, "wenucraft"), 0o755);
}

/** Of all that this copy holds and others have written. */
function writeNotices() {
  const editor = packagesIn(JSON.parse(readFileSync(join(EDITOR, "dist/stats.json"), "utf8")), EDITOR);
  const bundled = made.flatMap((bundle) => packagesIn(bundle, process.cwd()));
  writeFileSync(join(OUT, "NOTICES.txt"), noticesOf([...editor, ...bundled, ...copied.values()], join(DESKTOP, "notices")));
}

function copyPackage(wanted, nearest) {
  if (copied.has(wanted)) return;
  const folder = [join(nearest, wanted), join(ROOT, "node_modules", wanted)].find(existsSync);
  if (!folder) throw new Error(`${wanted} is not installed.`);
  copied.set(wanted, folder);
  const { dependencies = {} } = JSON.parse(readFileSync(join(folder, "package.json"), "utf8"));
  const target = join(OUT, "node_modules", wanted);
  // Compiled code comes without what it was compiled from.
  cpSync(folder, target, { recursive: true, dereference: true, filter: (path) => !/\/(node_modules|deps|obj|obj\.target|\.deps)$/.test(path.slice(folder.length)) && !/\.(map|a|o)$/.test(path) });
  for (const dependency of Object.keys(dependencies)) {
    if (dependency !== "prebuild-install") copyPackage(dependency, join(folder, "node_modules"));
  }
}

/** The archive, and a signed feed that describes it: together the content of the update folder. */
function release() {
  rmSync(RELEASE, { recursive: true, force: true });
  mkdirSync(RELEASE, { recursive: true });
  const archive = join(RELEASE, `wenucraft-${version}-${process.platform}-${process.arch}.tar.gz`);
  run("tar", ["-czf", archive, "-C", OUT, "."]);
  const bytes = readFileSync(archive);
  const files = [{ url: basename(archive), size: bytes.length, sha512: createHash("sha512").update(bytes).digest("base64") }];
  const feed = Buffer.from(JSON.stringify({ version, files }, null, 2));
  writeFileSync(join(RELEASE, "latest.json"), feed);
  writeFileSync(join(RELEASE, "latest.json.sig"), sign(null, feed, key).toString("base64"));
  console.log(`Released ${RELEASE}`);
}
