import { linkSync, readFileSync, truncateSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { documentOf, ENDLESS, fontOf, hashOf, image, packageOf, picture, pictureRef, PIXEL } from "../../tests/designs";
import { headlessApp, type HeadlessApp } from "../../tests/headless";
import { schemeHandler } from "../files/scheme";

const MiB = 1048576;
let run: HeadlessApp;
const file = (name: string, content: Uint8Array | number = PIXEL) => {
  const path = join(run.folder, name);
  writeFileSync(path, typeof content === "number" ? "" : content);
  if (typeof content === "number") truncateSync(path, content);
  return path;
};

beforeEach(() => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = headlessApp();
  for (const id of ["a", "b"]) run.vault.importPackage(packageOf(id, documentOf(id.toUpperCase(), [[]])));
});
afterEach(() => {
  run.close();
  vi.restoreAllMocks();
});

test("a picture is stored once, for every design that takes it", async () => {
  run.will.choose = [file("Party.PNG"), file("again.png")];
  const url = `wenu://vault/assets/${hashOf(PIXEL).slice(0, 2)}/${hashOf(PIXEL)}.png`;
  expect(await run.request("image:add", "a")).toEqual({ ref: pictureRef(PIXEL), url, name: "Party.PNG", mime: "image/png", shared: false, bytes: PIXEL.length });
  expect(await run.request("image:add", "b")).toMatchObject({ ref: pictureRef(PIXEL), shared: true, name: "again.png" });
  expect(await run.request("pictures:list")).toEqual([
    { hash: hashOf(PIXEL), ext: "png", bytes: PIXEL.length, source: "upload", name: "Party.PNG", url, designs: ["A", "B"] },
  ]);
  expect(run.asked.dialogs[0]).toMatchObject({ title: "Add image", button: "Add", filters: [{ name: "Images", extensions: ["png", "jpg", "jpeg", "webp", "svg"] }] });
  expect(run.asked.dialogs[1]!.defaultPath).toBe(`${run.folder}/`);
  expect(await run.request("image:add", "a")).toBeNull();
});

test.each([
  ["image:add", "big.png", 32 * MiB + 1, "big.png is 32.0MB — the limit is 32MB"],
  ["video:add", "big.mov", 500 * MiB + 1, "big.mov is 500MB — the limit is 500MB"],
  ["shape:add", "big.svg", 2 * MiB + 1, "big.svg is over 2MB — too complex to edit as a shape; add it as an image instead"],
  ["audio:add", "big.flac", 60 * MiB, "big.flac is 60.0MB — the limit is 50MB"],
  ["audio:add", "small.flac", 10, "flac is not a supported audio format"],
  ["fonts:add", "big.ttf", 30 * MiB + 1, "big.ttf is larger than 30MB"],
] as const)("%s refuses %s", async (channel, name, size, message) => {
  run.will.choose = [file(name, size)];
  await expect(run.request(channel, "a")).rejects.toThrow(message);
});

test("a drawing that nothing could show is refused however it comes, and shown to no page where it is stored already", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  run.app.seams.forcedImagePath = run.app.seams.forcedShapePath = file("party.svg", ENDLESS);
  await expect(run.request("image:add", "a")).rejects.toThrow("could not load party.svg");
  await expect(run.request("shape:add", "a")).rejects.toThrow("party.svg is too complex to edit as a shape; add it as an image instead");
  await expect(run.request("asset:add-bytes", "a", ENDLESS, "SVG")).rejects.toThrow("could not load the picture");
  expect(await run.request("pictures:list")).toEqual([]);

  const { ref } = await run.vault.addAsset("a", ENDLESS, { ext: "svg" });
  run.vault.updateDocument("a", documentOf("A", [[image(ref)]]));
  expect((await run.request("vault:open", "a")).missingAssets).toEqual([ref]);
  const { url } = (await run.request("pictures:list"))[0]!;
  expect(await schemeHandler({ app: "", vault: run.vault.root })({ url, method: "GET", headers: {} })).toMatchObject({ status: 404 });
});

test("clips, tracks, shapes and sprite sheets go to the lists that offer them", async () => {
  run.app.seams.forcedVideoPath = file("dance.gif", Buffer.from("gif"));
  run.app.seams.forcedAudioPath = file("song.mp3", Buffer.from("mp3"));
  run.app.seams.forcedShapePath = file("star.svg", Buffer.from("<svg/>"));
  expect(await run.request("video:add", "a")).toMatchObject({ name: "dance.gif", mime: "image/gif" });
  expect(await run.request("audio:add", "a")).toMatchObject({ name: "song", mime: "audio/mpeg", bytes: 3 });
  expect(await run.request("shape:add", "a")).toEqual({ name: "star", shared: false, url: expect.stringMatching(/\.svg$/) });
  await run.request("sprite:store", "a", picture(1), "");
  const files = async (channel: "pictures:list" | "clips:list" | "music:list") => (await run.request(channel)).map(({ name, ext }) => [name, ext]);
  expect([await files("pictures:list"), await files("clips:list"), await files("music:list")]).toEqual([[["star.svg", "svg"]], [["dance.gif", "gif"]], [["song", "mp3"]]]);
  expect(await run.request("assets:list", false)).toEqual(expect.arrayContaining([expect.objectContaining({ ext: "mp3", kind: "audio", designs: ["A"] })]));
});

test.each([
  ["cut out of a web page", '<!-- é --><svg width="9"><svg/></svg>', '<!-- é --><svg xmlns="http://www.w3.org/2000/svg" width="9"><svg/></svg>'],
  ["cut out with links in it", '<svg><use xlink:href="#a"/></svg>', '<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"><use xlink:href="#a"/></svg>'],
  ["whole", '<svg\nid="a>b" xmlns="http://www.w3.org/2000/svg"/>', '<svg\nid="a>b" xmlns="http://www.w3.org/2000/svg"/>'],
  ["written below an empty line", '\n<?xml version="1.0"?><svg xmlns="http://www.w3.org/2000/svg"/>', '<?xml version="1.0"?><svg xmlns="http://www.w3.org/2000/svg"/>'],
  ["written in an older encoding", Buffer.from('<?xml version="1.0" encoding="ISO-8859-1"?><svg xmlns="http://www.w3.org/2000/svg" id="é"/>', "latin1"), '<svg xmlns="http://www.w3.org/2000/svg" id="é"/>'],
  ["written in UTF-16", Buffer.from('\ufeff<?xml version="1.0" encoding="UTF-16"?><svg xmlns="http://www.w3.org/2000/svg" id="é"/>', "utf16le"), '<svg xmlns="http://www.w3.org/2000/svg" id="é"/>'],
])("a drawing is stored as a picture that any list can show: one that was %s", async (_kind, svg, stored) => {
  const { ref } = await run.request("asset:add-bytes", "a", typeof svg === "string" ? Buffer.from(svg) : svg, "svg");
  expect(readFileSync(run.vault.resolve(ref)!, "utf8")).toBe(stored);
});

test("bytes of the page are taken in as pictures only", async () => {
  expect(await run.request("asset:add-bytes", "a", PIXEL, "PNG", "   ")).toMatchObject({ ref: pictureRef(PIXEL), shared: false });
  expect((await run.request("pictures:list"))[0]!.name).toBeNull();
  await expect(run.request("asset:add-bytes", "a", PIXEL, "bmp")).rejects.toThrow("unsupported type bmp");
  await expect(run.request("asset:add-bytes", "a", new Uint8Array(32 * MiB + 1), "png")).rejects.toThrow("too large");
  await expect(run.request("sprite:store", "a", new Uint8Array(), "x")).rejects.toThrow("empty sprite sheet");
});

test("a stored picture is saved as it is, under a name that any system takes", async () => {
  await run.request("asset:add-bytes", "a", PIXEL, "png", "photo");
  const hash = hashOf(PIXEL);
  linkSync(file("copy.png", Buffer.from("older")), join(run.folder, "older.png"));
  run.will.choose = [join(run.folder, "copy.png"), null];
  expect(await run.request("picture:save", hash, "PNG!", "My/photo.jpeg")).toEqual({ path: join(run.folder, "copy.png"), bytes: PIXEL.length });
  expect(readFileSync(join(run.folder, "copy.png")).equals(PIXEL)).toBe(true);
  // The older file was replaced, not written over: a full disk would have destroyed it.
  expect(readFileSync(join(run.folder, "older.png"), "utf8")).toBe("older");
  expect(run.asked.dialogs[0]).toMatchObject({ title: "Save picture", defaultPath: expect.stringMatching(/\/My-photo\.png$/), filters: [{ name: "PNG image", extensions: ["png"] }] });
  expect(await run.request("picture:save", hash, "png", "")).toBeNull();
  expect(run.asked.dialogs[1]!.defaultPath).toBe(join(run.folder, `picture-${hash.slice(0, 8)}.png`));
  for (const wrong of [hash.toUpperCase(), "../../vault", hash.slice(1)]) {
    await expect(run.request("picture:save", wrong, "mp4", "x")).rejects.toThrow("That clip is no longer in the library.");
  }
});

test("a picture in use is removed only by force, and force is exactly true", async () => {
  await run.request("asset:add-bytes", "a", PIXEL, "png");
  const hash = hashOf(PIXEL);
  expect(await run.request("pictures:use", "b", hash)).toMatchObject({ mime: "image/png" });
  expect(await run.request("picture:remove", hash, { force: "true" })).toMatchObject({ removed: false, usedBy: [{ name: "A" }, { name: "B" }] });
  expect(await run.request("picture:remove", hash, { force: true })).toMatchObject({ removed: true, bytesFreed: PIXEL.length });
  await expect(run.request("pictures:use", "b", hash)).rejects.toThrow("That picture is no longer in the library.");
  await expect(run.request("picture:rename", hash, "x")).rejects.toThrow("That file is no longer in the library.");
});

test("fonts are added one after another; other files are passed over, and what is no font is refused by name", async () => {
  const nice = fontOf(65, 66);
  run.will.choose = [
    [file("notes.txt"), file("Nice.ttf", nice)].join(":"),
    [file("letter.ttf", Buffer.from("Dear Ana")), file("Other.otf", Buffer.concat([nice, nice]))].join(":"),
  ];
  const added = await run.request("fonts:add");
  expect(added).toEqual([{ family: expect.stringMatching(/^zunFont[0-9a-f]{24}$/), name: "Nice", url: expect.stringMatching(/\.ttf$/), source: "upload", usedBy: 0, shared: false }]);
  const { shared: _, ...listed } = added![0]!;
  expect(await run.request("fonts:list")).toEqual([listed]);
  await expect(run.request("fonts:add")).rejects.toThrow("letter.ttf is not a font; the others were added");
  expect((await run.request("fonts:list")).map(({ name }) => name)).toEqual(["Nice", "Other"]);
});
