/*
 * Runs `importDesign` on a small design against a pretend server held in memory. `server` answers
 * each address after its own delay and counts how many requests run at once, while `design` and
 * `ref` build the input and the references expected from it. The first test follows one design
 * through repair, downloads, rewriting and report, so its numbers hang together: an address added
 * to the server or the design shifts several of them. The second covers a font for which no
 * address is given.
 */
import type { DesignDocument } from "@wenucraft/design-format";
import { expect, test } from "vitest";
import { importDesign, OPEN_FONT_HOSTS } from "./import-design";
import { sha256HexSync } from "./sha256";

const HOST = "https://shop.test";
const font = (digit: string): string => `zunFont${digit.repeat(24)}`;
const ref = (content: string, name: string): string => `assets/${name.replace("*", sha256HexSync(Buffer.from(content)))}`;

function design(elements: unknown[]): DesignDocument {
  return { name: "Party", width: 10, height: 20, unit: "px", dpi: 300, pages: [{ page_num: 1, elements, background: null }], fonts: { old: "x" } } as DesignDocument;
}

/** Serves each address its content; the first addresses answer last. */
function server(files: Record<string, string | Error>) {
  const running = { now: 0, most: 0 };
  const addresses = Object.keys(files);
  const fetchAsset = async (url: string): Promise<{ bytes: Uint8Array; contentType?: string }> => {
    running.now += 1;
    running.most = Math.max(running.most, running.now);
    // With the seven addresses of the first test, the first waits 35 ms and the last 5 ms. A
    // result that followed the order of arrival instead of that of the document would therefore
    // show up.
    await new Promise((resolve) => setTimeout(resolve, 5 * (addresses.length - addresses.indexOf(url))));
    running.now -= 1;
    const content = files[url];
    if (typeof content !== "string") throw content;
    // The photo's address has no extension, so its type has to come from the content type. For
    // other addresses the spread of `false` adds no property.
    return { bytes: Buffer.from(content), ...(url.endsWith("photo") && { contentType: "image/png" }) };
  };
  return { fetchAsset, running };
}

test("every remote file is packed once, and what is missing is reported", async () => {
  const { fetchAsset, running } = server({
    [`${HOST}/photo`]: "same",
    [`${HOST}/copy.jpg`]: "same",
    [`${HOST}/lost.png`]: new Error("the server said no"),
    [`${HOST}/song.mp3`]: "song",
    [`https://${OPEN_FONT_HOSTS[0]!.toUpperCase()}/a.ttf`]: "font a",
    [`${HOST}/b.otf`]: "font b",
    [`${HOST}/c.otf`]: new Error(""),
  });
  // The photo and its copy share one content, the empty field is there to be repaired, and the
  // relative path stands in two fields of one element. Of the four fonts, "d" has no address and
  // "c" has one that fails.
  const document = design([
    { type: "image", src: `${HOST}/photo` },
    { type: "image", src: `${HOST}/copy.jpg`, zunReviewSrc: "" },
    { type: "image", src: `${HOST}/lost.png` },
    { type: "image", src: "../relative.png", source: "../relative.png" },
    { type: "textbox", fontFamily: `${font("a")}, Arial`, styles: { 0: { 0: { fontFamily: font("b") }, 1: { fontFamily: font("c") }, 2: { fontFamily: font("d") } } } },
  ]);
  document.music = { url: `${HOST}/song.mp3` };
  const before = structuredClone(document);
  const progress: string[] = [];

  const { pkg, report } = await importDesign({
    document,
    fetchAsset,
    fontUrls: { [font("a")]: `https://${OPEN_FONT_HOSTS[0]!.toUpperCase()}/a.ttf`, [font("b")]: `${HOST}/b.otf`, [font("c")]: `${HOST}/c.otf` },
    origin: { source: "orvane", designId: "7" },
    concurrency: 2,
    onProgress: (done, total) => progress.push(`${done}/${total}`),
  });

  expect(document).toEqual(before);
  const photo = ref("same", "images/*.png");
  const song = ref("song", "images/*.mp3");
  const fonts = { [font("a")]: ref("font a", "fonts/*.ttf"), [font("b")]: ref("font b", "fonts/*.otf") };
  // Pictures and soundtrack are downloaded first, hence the song's place under images, and fonts
  // second. The copy shares the photo's file and its .png name, because the photo comes first in
  // the document.
  expect([...pkg.assets.keys()]).toEqual([photo, song, ...Object.values(fonts)]);
  expect(pkg.document.pages[0]!.elements.map((element) => element.src)).toEqual([photo, photo, `${HOST}/lost.png`, "../relative.png", undefined]);
  expect(pkg.document).toMatchObject({ fonts, music: { url: song } });
  expect(pkg.document.fonts).not.toHaveProperty("old");
  expect(pkg.license).toEqual({ resale: "unspecified", fontRedistribution: { [font("a")]: "allowed", [font("b")]: "unknown" } });
  expect(pkg.manifest).toMatchObject({ format: "wenu", formatVersion: 1, name: "Party", pageCount: 1, origin: { source: "orvane", designId: "7" } });
  expect(pkg.manifest.id).toMatch(/^wenu_[0-9a-z]+$/);
  // The four addresses are photo, copy, lost picture and song; fonts aren't counted there. The
  // four files are photo, song and two fonts, together 4 + 4 + 2 * 6 = 20 bytes. Rewritten are
  // photo, copy and song.
  expect(report).toEqual({
    urls: 4,
    fetched: 4,
    deduped: 1,
    bytes: "same".length + "song".length + 2 * "font a".length,
    refsRewritten: 3,
    fontsPackaged: 2,
    fontsMissing: [font("d"), font("c")],
    failures: [
      { url: `${HOST}/lost.png`, error: "the server said no" },
      { url: `${HOST}/c.otf`, error: "unknown error" },
      { url: "../relative.png", error: "relative reference; nothing to fetch" },
    ],
    repaired: [{ page: 1, type: "image", key: "zunReviewSrc", action: "cleared" }],
    styleFills: [],
    selfContained: false,
  });
  // A failed download doesn't move the count, so it ends at 3 of 4, and the fonts' downloads
  // report no progress.
  expect(progress).toEqual(["1/4", "2/4", "3/4"]);
  // Exactly two: more would break the limit, fewer would mean that the downloads ran one after
  // another.
  expect(running.most).toBe(2);
});

test("a text font without a file leaves the package self-contained", async () => {
  const { report } = await importDesign({ document: design([{ fontFamily: font("a") }]), fetchAsset: server({}).fetchAsset });
  expect(report).toMatchObject({ fontsMissing: [font("a")], failures: [], selfContained: true });
});
