const segment = (kind: number, ...content: (string | number[])[]) => {
  const bytes = Buffer.concat(content.map((part) => (typeof part === "string" ? Buffer.from(part, "latin1") : Buffer.from(part))));
  return Buffer.concat([Buffer.from([0xff, kind, (bytes.length + 2) >> 8, (bytes.length + 2) & 255]), bytes]);
};

/** What stands in the notes of `asFromPhone`, and nowhere else. */
export const SECRET = "5 Hidden Street";

/** A JPEG as phones write it: with notes in all places for them, one of which says how the camera was held, and a film behind it. */
export function asFromPhone(jpeg: Buffer, turn = 1): Buffer {
  const exif = [0x4d, 0x4d, 0, 42, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, turn, 0, 0, 0, 0, 0, 0];
  const notes = [
    segment(0xe1, "Exif\0\0", exif, SECRET),
    segment(0xe1, "http://ns.adobe.com/xap/1.0/\0", SECRET),
    segment(0xed, "Photoshop 3.0\0", SECRET),
    segment(0xe2, "MPF\0", SECRET),
    segment(0xfe, SECRET),
  ];
  return Buffer.concat([jpeg.subarray(0, 2), ...notes, jpeg.subarray(2), Buffer.from(`ftypmp42${SECRET}`)]);
}
