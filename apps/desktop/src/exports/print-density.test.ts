import { execFileSync } from "node:child_process";
import { expect, test } from "vitest";
import { withDensity } from "./print-density";

const probe = (picture: Buffer) =>
  execFileSync("ffmpeg", ["-v", "error", "-i", "-", "-f", "null", "-"], { input: picture, encoding: "utf8", stdio: ["pipe", "pipe", "pipe"] });
const made = (codec: string) => execFileSync("ffmpeg", ["-v", "error", "-f", "lavfi", "-i", "color=red:s=8x8", "-frames:v", "1", "-c:v", codec, "-f", "image2pipe", "-"]);

test("a picture says at which size it prints, and can still be read", () => {
  const png = withDensity(made("png"), "png", 300);
  const at = png.indexOf("pHYs");
  expect([png.readUInt32BE(at + 4), png.readUInt32BE(at + 8), png[at + 12]]).toEqual([11811, 11811, 1]);
  expect(probe(png)).toBe("");

  const jpeg = withDensity(made("mjpeg"), "jpeg", 150);
  expect([jpeg[13], jpeg.readUInt16BE(14), jpeg.readUInt16BE(16)]).toEqual([1, 150, 150]);
  expect(probe(jpeg)).toBe("");
});
