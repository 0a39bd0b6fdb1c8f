/*
 * Checks packages by writing them to bytes in memory and reading those back, and feeds the reader
 * archives that it must refuse. `contents` gives a whole package for the round trips, while
 * `zipOf` builds archives that the writer wouldn't produce. Some tests go further and change
 * single bytes of a finished archive, to reach the checks against damage and against excessive
 * size. The last one looks for missing files in a package that was never written.
 */
import AdmZip from "adm-zip";
import { randomBytes } from "node:crypto";
import { describe, expect, test } from "vitest";
import { findMissingAssets } from "./missing-assets";
import { WenuFormatError, type PackageContents } from "./package";
import { readPackage } from "./read-package";
import { writePackage } from "./write-package";

const bytes = (text: string): Uint8Array => new Uint8Array(Buffer.from(text));

/**
 * A function, so that each test gets a package of its own and may change it. The picture stands
 * before the font, which isn't alphabetical, so a sorted archive would be noticed.
 */
const contents = (): PackageContents => ({
  manifest: { format: "wenu", formatVersion: 1, id: "wenu_a", name: "Été", width: 10, height: 20, unit: "px", dpi: 300, pageCount: 1, createdAt: "", modifiedAt: "", generator: "" },
  document: { name: "Été", width: 10, height: 20, unit: "px", dpi: 300, pages: [{ page_num: 1, elements: [], background: null }] },
  license: { resale: "forbidden" },
  assets: new Map([["assets/images/b.png", bytes("b".repeat(5000))], ["assets/fonts/a.ttf", bytes("")]]),
  thumbnails: new Map([["thumbnails/1.jpg", bytes("t")]]),
});

/**
 * Strings go in as they are and anything else as JSON, so the string "null" becomes a file that
 * holds the JSON value null.
 */
function zipOf(files: Record<string, unknown>): Uint8Array {
  const zip = new AdmZip();
  for (const [name, value] of Object.entries(files)) zip.addFile(name, Buffer.from(typeof value === "string" ? value : JSON.stringify(value)));
  return zip.toBuffer();
}

test("a written package reads back as it was, in its own order", () => {
  const pkg = contents();
  const written = writePackage(pkg);
  const read = readPackage(written);
  expect({ ...read, assets: plain(read.assets), thumbnails: plain(read.thumbnails) }).toEqual({ ...pkg, assets: plain(pkg.assets), thumbnails: plain(pkg.thumbnails) });
  const names = new AdmZip(written, { noSort: true }).getEntries().map((entry) => entry.entryName);
  // Sorted names would put document.json before manifest.json.
  expect(names).toEqual(["manifest.json", "document.json", "license.json", "assets/images/b.png", "assets/fonts/a.ttf", "thumbnails/1.jpg"]);
});

// The map that `readPackage` returns keeps its entries outside the built-in storage of `Map`. A
// way of walking it that isn't overridden would find it empty, so `forEach`, the iterator and
// `values` are compared.
test("the files of a package are there however they are walked", () => {
  const { assets } = readPackage(writePackage(contents()));
  const walked: [string, Buffer][] = [];
  assets.forEach((content, name) => walked.push([name, Buffer.from(content)]));
  expect(walked).toEqual([...assets]);
  expect([...assets.values()]).toEqual(walked.map(([, content]) => content));
});

/**
 * Turns contents into text, so that a `Buffer` from the reader equals the `Uint8Array` that was
 * written. The tests above may use it because their bodies run after the whole module has loaded.
 */
const plain = (files: Map<string, Uint8Array>): [string, string][] => [...files].map(([name, value]) => [name, Buffer.from(value).toString()]);

describe("a package is refused with its reason", () => {
  const manifest = { format: "wenu" };
  // The rows follow the order in which the reader checks. Each archive passes the checks before
  // its own, so each needs just enough files to get there.
  test.each([
    ["no archive", bytes("hello"), /^not a readable \.wenu archive: it is damaged or incomplete\./],
    ["a manifest in a folder", zipOf({ "design/manifest.json": manifest }), /^manifest\.json missing$/],
    ["no document", zipOf({ "manifest.json": manifest }), /^document\.json missing$/],
    ["another format", zipOf({ "manifest.json": { format: "zip" }, "document.json": {} }), /^unknown format "zip"$/],
    ["a later version", zipOf({ "manifest.json": { ...manifest, formatVersion: 2 }, "document.json": {} }), /^package is format v2; this build reads up to v1\. Update Wenucraft\.$/],
    ["a document that is none", zipOf({ "manifest.json": manifest, "document.json": "null" }), /^document\.json holds no design$/],
  ])("%s", (_, archive, message) => {
    expect(() => readPackage(archive)).toThrow(WenuFormatError);
    expect(() => readPackage(archive)).toThrow(message);
  });

  // The method decides which code unpacks the picture: 8 goes through the system's inflate and
  // checksum, 0 through the zip library.
  test.each([["stored", 0], ["compressed", 8]])("a damaged picture, %s", (_, method) => {
    const archive = new AdmZip();
    // Random bytes don't shrink, so even the compressed archive holds them as they are, and
    // `indexOf` below can find them.
    const picture = randomBytes(100);
    archive.addFile("manifest.json", Buffer.from(JSON.stringify(manifest)));
    archive.addFile("document.json", Buffer.from("{}"));
    archive.addFile("assets/images/a.png", picture);
    archive.getEntry("assets/images/a.png")!.header.method = method;
    const damaged = archive.toBuffer();
    expect(readPackage(damaged).assets.get("assets/images/a.png")).toEqual(picture);
    // One flipped bit in the middle of the picture leaves the archive's structure whole, so the
    // checksum has to catch it. The error comes when the picture is asked for.
    damaged[damaged.indexOf(picture) + 50]! ^= 1;
    expect(() => readPackage(damaged).assets.get("assets/images/a.png")).toThrow(/^not a readable \.wenu archive: /);
  });
});

test("a small package that would fill the memory is refused before it is unpacked", () => {
  const archive = zipOf({ "manifest.json": { format: "wenu" }, "document.json": {}, "assets/images/a.png": "a" });
  // The name stands twice in the archive, before the file's data and in the directory at the end,
  // so the last occurrence is the one wanted. A directory record has 46 bytes ahead of the name.
  const bytes = Buffer.from(archive);
  // The size that the archive's directory promises.
  const directory = bytes.lastIndexOf(Buffer.from("assets/images/a.png")) - 46;
  // The unpacked size lies 24 bytes into the record. The number has to pass both limits,
  // 500,000,000 bytes and fifty times the archive's own size, and still fit into 32 bits.
  bytes.writeUInt32LE(2_800_000_000, directory + 24);
  expect(() => readPackage(bytes)).toThrow(/more memory than any design needs/);
});

test("a package without a version reads, and what belongs to no package is left out", () => {
  // A missing version becomes NaN, which is not greater than any number, so the version check lets
  // it through.
  const read = readPackage(zipOf({ "manifest.json": { format: "wenu" }, "document.json": {}, "read-me.txt": "hello" }));
  expect([read.license, read.assets.size, read.thumbnails.size]).toEqual([undefined, 0, 0]);
});

test("missing files are listed once: pages, then fonts, then the soundtrack", () => {
  const pkg = contents();
  const lost = "assets/images/lost.png";
  // The lost picture appears twice, once in a nested object, and another sits in a list, so the
  // walk must go into both. The file b.png is in the package and must not be listed.
  pkg.document.pages[0]!.elements = [{ src: lost, fill: { source: lost } }, { src: "assets/images/b.png" }, { list: ["assets/images/listed.png"] }];
  pkg.document.fonts = { f: "assets/fonts/lost.ttf", g: "assets/fonts/a.ttf" };
  pkg.document.music = { url: "assets/images/song.mp3" };
  expect(findMissingAssets(pkg)).toEqual([lost, "assets/images/listed.png", "assets/fonts/lost.ttf", "assets/images/song.mp3"]);
});
