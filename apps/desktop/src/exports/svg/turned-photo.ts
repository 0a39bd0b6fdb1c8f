const EXIF = 0xffe1;
const PICTURE_DATA = 0xffda;
const ORIENTATION = 0x0112;

/** Whether a JPEG lies on its side or stands on its head, and only a note in it says how to turn it, as phones write them. */
export function isTurnedPhoto(file: Buffer): boolean {
  if (file.length < 4 || file.readUInt16BE(0) !== 0xffd8) return false;
  for (let at = 2; at + 4 <= file.length; at += 2 + file.readUInt16BE(at + 2)) {
    const marker = file.readUInt16BE(at);
    if (marker < 0xff00 || marker === PICTURE_DATA) return false;
    const segment = file.subarray(at + 4, at + 2 + file.readUInt16BE(at + 2));
    if (marker === EXIF && segment.toString("latin1", 0, 6) === "Exif\0\0") return orientationIn(segment.subarray(6)) > 1;
  }
  return false;
}

function orientationIn(notes: Buffer): number {
  const view = new DataView(notes.buffer, notes.byteOffset, notes.length);
  const isLittle = notes.toString("latin1", 0, 2) === "II";
  try {
    const start = view.getUint32(4, isLittle);
    const entries = Array.from({ length: view.getUint16(start, isLittle) }, (_, index) => start + 2 + 12 * index);
    const entry = entries.find((at) => view.getUint16(at, isLittle) === ORIENTATION);
    return entry === undefined ? 1 : view.getUint16(entry + 8, isLittle);
  } catch {
    // Cut off or damaged: browsers don't turn it either.
    return 1;
  }
}
