import { crc32 } from "node:zlib";

const INCHES_PER_METRE = 1 / 0.0254;
/** Of a PNG: its signature and its header chunk. */
const PNG_START = 33;

/** The picture with its resolution written into it, so that a print program places it at its size. Its pixels stay as they are. */
export function withDensity(picture: Buffer, format: "png" | "jpeg", dpi: number): Buffer {
  return format === "png" ? pngWithDensity(picture, dpi) : jpegWithDensity(picture, dpi);
}

function pngWithDensity(picture: Buffer, dpi: number): Buffer {
  const chunk = Buffer.alloc(21);
  chunk.writeUInt32BE(9, 0);
  chunk.write("pHYs", 4, "latin1");
  for (const at of [8, 12]) chunk.writeUInt32BE(Math.round(dpi * INCHES_PER_METRE), at);
  chunk[16] = 1;
  chunk.writeUInt32BE(crc32(chunk.subarray(4, 17)), 17);
  return Buffer.concat([picture.subarray(0, PNG_START), chunk, picture.subarray(PNG_START)]);
}

/** Browsers begin a JPEG with the segment that holds it. */
function jpegWithDensity(picture: Buffer, dpi: number): Buffer {
  if (picture.toString("latin1", 6, 10) !== "JFIF") return picture;
  const copy = Buffer.from(picture);
  copy[13] = 1;
  for (const at of [14, 16]) copy.writeUInt16BE(Math.round(dpi), at);
  return copy;
}
