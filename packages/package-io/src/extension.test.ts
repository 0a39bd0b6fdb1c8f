import { expect, test } from "vitest";
import { inferExtension } from "./extension";

test.each([
  ["https://a.test/x", "Image/JPEG; q=1", "jpg"],
  ["https://a.test/song.mp3", "audio/mpeg", "mp3"],
  ["https://a.test/photo.PNG?size=2.5", undefined, "png"],
  ["https://shop.io", undefined, "io"],
  ["https://a.test/photo", null, "bin"],
])("%s served as %s is a %s file", (url, type, extension) => {
  expect(inferExtension(url, type)).toBe(extension);
});
