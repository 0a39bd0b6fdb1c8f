import { deflateSync } from "node:zlib";
import { PNG } from "pngjs";
import { expect, test } from "vitest";
import { asFromPhone } from "../../../tests/photos";
import { withoutNotes } from "./photo-notes";

const bytes = (...parts: (string | number[])[]) => Buffer.concat(parts.map((part) => (typeof part === "string" ? Buffer.from(part, "latin1") : Buffer.from(part))));

// A table between two scans holds what would be the picture's end anywhere else.
const scans = [[0xff, 0xda, 0, 4, 1, 2], "data", [0xff, 0x00], "data", [0xff, 0xd0], "data", [0xff, 0xff, 0xc4, 0, 4, 0xff, 0xd9], [0xff, 0xda, 0, 4, 1, 2], "rest"];
const inColours = (count: number) =>
  bytes([0xff, 0xd8, 0xff, 0xe0, 0, 6], "JFIF", [0xff, 0xe2, 0, 16], "ICC_PROFILE\0\x01\x01", [0xff, 0xee, 0, 7], "Adobe", [0xff, 0xc2, 0, 8, 8, 0, 9, 0, 9, count], ...scans, [0xff, 0xd9]);
const photo = inColours(3);

test("a photo loses its notes and what hangs behind it, but neither its colours nor its pixels", () => {
  expect(withoutNotes(asFromPhone(photo, 6))).toMatchObject({ bytes: photo, turn: 6 });
  expect(withoutNotes(photo)).toMatchObject({ bytes: photo, turn: 1, isCommon: true });
  // Some programs write more than they say.
  expect(withoutNotes(bytes([0xff, 0xd8, 0xff, 0xed, 0, 4, 1, 2, 0, 0, 0], [...photo.subarray(2)]))).toMatchObject({ bytes: photo });
  // Cut off while it was copied: browsers show what there is.
  expect(withoutNotes(photo.subarray(0, -9))).toMatchObject({ bytes: photo.subarray(0, -9), isCommon: false });
  expect(withoutNotes(inColours(4))).toMatchObject({ isCommon: false });
});

test("so does a picture that was saved as PNG", () => {
  const plain = PNG.sync.write(new PNG({ width: 2, height: 2 }));
  const chunk = (kind: string, content: number[]) => bytes([0, 0, 0, content.length], kind, content, [1, 2, 3, 4]);
  const turned = chunk("eXIf", [0x49, 0x49, 42, 0, 8, 0, 0, 0, 1, 0, 0x12, 1, 3, 0, 1, 0, 0, 0, 8, 0, 0, 0]);
  expect(withoutNotes(Buffer.concat([plain.subarray(0, 33), turned, chunk("iTXt", [65, 66]), plain.subarray(33)]))).toMatchObject({ bytes: plain, turn: 8, isCommon: true });
  expect(withoutNotes(plain.subarray(0, -9))).toMatchObject({ isCommon: false });
  expect(withoutNotes(Buffer.from("<svg/>"))).toBeNull();
});

/** What it is called doesn't count: some name the usual colours in their own way. */
function profileWith(red: number[]): Buffer {
  const colours = [red, [0.3851, 0.7169, 0.0971], [0.1431, 0.0606, 0.7141]];
  const profile = Buffer.alloc(3 * 12 + 3 * 20);
  colours.forEach((colour, index) => {
    const at = 36 + 20 * index;
    profile.write(`${"rgb"[index]}XYZ`, 12 * index);
    profile.writeUInt32BE(at, 12 * index + 4);
    colour.forEach((value, axis) => profile.writeInt32BE(Math.round(value * 65536), at + 8 + 4 * axis));
  });
  return profile;
}

function pngWith(profile: Buffer): Buffer {
  const packed = Buffer.concat([Buffer.from("name\0\0"), deflateSync(profile)]);
  const size = Buffer.alloc(4);
  size.writeUInt32BE(packed.length);
  return Buffer.concat([Buffer.from("\x89PNG\r\n\x1a\n", "latin1"), size, Buffer.from("iCCP"), packed, Buffer.alloc(4)]);
}

test.each([
  [false, "the usual colours", profileWith([0.436, 0.2225, 0.0139])],
  [true, "those of a phone", profileWith([0.5151, 0.2412, -0.0011])],
  [true, "a damaged profile", Buffer.from("rXYZ")],
])("it is told apart (%s) whether a picture has colours of its own: %s", (hasOwnColours, _, profile) => {
  const jpeg = bytes([0xff, 0xd8, 0xff, 0xe2, 0, 16 + profile.length], "ICC_PROFILE\0\x01\x01", [...profile], [0xff, 0xd9]);
  for (const file of [jpeg, pngWith(profile)]) expect(withoutNotes(file)!.hasOwnColours()).toBe(hasOwnColours);
});

test("a profile that would fill the memory isn't unpacked", () => {
  const png = pngWith(Buffer.concat([profileWith([0.436, 0.2225, 0.0139]), Buffer.alloc(2 ** 25)]));
  expect(withoutNotes(png)!.hasOwnColours()).toBe(true);
});
