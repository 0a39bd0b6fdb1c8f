import { expect, test } from "vitest";
import { collectAssetRefs, isRemote, remoteAssetUrls, rewriteAssetRefs } from "./asset-refs";

const PHOTO = "https://shop.test/photo.jpg";

/** As read from a file, so that a key such as "__proto__" is an ordinary one. */
const document = () =>
  JSON.parse(`{
    "cover": { "src": "not under pages" },
    "music": { "url": "//shop.test/song.mp3" },
    "pages": [
      {
        "backgroundImage": { "src": "${PHOTO}" },
        "elements": [
          { "type": "image", "src": "", "videoSrc": "clip.mp4", "constructor": "no file", "__proto__": { "src": "data:image/png;base64,AA" } },
          { "type": "textbox", "text": "${PHOTO}", "fill": { "type": "pattern", "source": "assets/images/tile.png" } },
          { "type": "group", "objects": [{ "filters": [{ "image": { "src": "${PHOTO}" } }] }] },
          { "src": { "src": "HTTP://shop.test/inside-an-asset-key.png" } }
        ]
      }
    ]
  }`);

test("references are found wherever pages hold them, in document order, the soundtrack last", () => {
  expect(collectAssetRefs(document()).map(({ key, value, kind }) => [key, value, kind])).toEqual([
    ["src", PHOTO, "image"],
    ["videoSrc", "clip.mp4", "video"],
    ["source", "assets/images/tile.png", "image"],
    ["src", PHOTO, "image"],
    ["src", "HTTP://shop.test/inside-an-asset-key.png", "image"],
    ["url", "//shop.test/song.mp3", "audio"],
  ]);
  expect(collectAssetRefs({})).toEqual([]);
});

test("a rewrite reaches every place that names a file", () => {
  const doc = document();
  expect(remoteAssetUrls(doc)).toEqual([PHOTO, "HTTP://shop.test/inside-an-asset-key.png", "//shop.test/song.mp3"]);
  expect(rewriteAssetRefs(doc, new Map([[PHOTO, "assets/images/photo.jpg"], ["clip.mp4", ""]]))).toBe(2);
  expect(collectAssetRefs(doc).map((entry) => entry.value)).toEqual([
    "assets/images/photo.jpg",
    "clip.mp4",
    "assets/images/tile.png",
    "assets/images/photo.jpg",
    "HTTP://shop.test/inside-an-asset-key.png",
    "//shop.test/song.mp3",
  ]);
});

test.each([
  ["File:///tmp/a.png", true],
  ["//host/a.png", true],
  ["ftp://host/a.png", false],
  ["assets/images/a.png", false],
])("%s is remote: %s", (value, expected) => {
  expect(isRemote(value)).toBe(expected);
});
