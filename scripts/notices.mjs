// The licence notices that go with a packaged copy, taken from what is installed: no list of them can go out of date.
import { existsSync, readFileSync, readdirSync } from "node:fs";
import { basename, join, resolve } from "node:path";

const NOTICE = /^(licen[cs]e|notice|copying)/i;

/** Where Node.js has its own, beside the folder of its program: as downloaded, or from Debian. */
const OF_NODE = ["LICENSE", "share/doc/nodejs/LICENSE", "share/doc/nodejs/copyright"];

const INTRODUCTION = "This program holds the work of others, under the licenses below. The source code of each library is in the npm package of its name and version.";

/** Folders of the packages of which something is in a bundle; `folder` is where it was made. */
export function packagesIn({ outputs }, folder) {
  const files = Object.values(outputs).flatMap(({ inputs }) => Object.keys(inputs));
  const packages = files.flatMap((file) => /[^:]*node_modules\/(@[^/]+\/)?[^/]+/.exec(file)?.[0] ?? []);
  return [...new Set(packages)].map((path) => resolve(folder, path));
}

/** One text for all of these packages, Node.js, and what `others` holds: a text for each work that no package brings a notice of. */
export function noticesOf(packages, others, ofNode = noticeOfNode()) {
  const texts = readdirSync(others).sort().map((file) => ({ title: basename(file, ".txt"), file: join(others, file) }));
  const own = [...new Set(packages)].sort().flatMap((folder) => {
    const { name, version } = JSON.parse(readFileSync(join(folder, "package.json"), "utf8"));
    const files = readdirSync(folder).filter((file) => NOTICE.test(file));
    if (files.length === 0 && !texts.some(({ title }) => title === basename(name))) {
      throw new Error(`${name} brings no licence notice. If it has one elsewhere, put that into ${join(others, basename(name))}.txt: without any, it can't be passed on.`);
    }
    return files.map((file) => ({ title: `${name} ${version}`, file: join(folder, file) }));
  });
  const sections = [...own, ...texts, { title: `Node.js ${process.version}`, file: ofNode }];
  return [INTRODUCTION, ...sections.map(({ title, file }) => `${title}\n${"=".repeat(title.length)}\n\n${readFileSync(file, "utf8").trim()}`)].join("\n\n\n") + "\n";
}

function noticeOfNode() {
  const found = OF_NODE.map((file) => join(process.execPath, "../..", file)).find(existsSync);
  if (!found) throw new Error("The licence notice of Node.js is missing: install Node.js with it.");
  return found;
}
