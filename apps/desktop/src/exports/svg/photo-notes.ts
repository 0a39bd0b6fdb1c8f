import { inflateSync } from "node:zlib";
import { hasUsualColours } from "./colour-profile";

/** A stored picture without what its camera and its owner wrote into it: when and where it was taken, with what and by whom. */
export interface PlainPhoto {
  /** Whatever the file is called. */
  type: string;
  bytes: Buffer;
  /** How the camera was held, in the numbers that cameras write: 1 is upright. Only the notes said so. */
  turn: number;
  /** Few programs show anything of a photo that was cut off, or know the colours of print. */
  isCommon: boolean;
  /** Phones write how to read their colours. Browsers and print shops do, drawing programs take them for the usual ones: the photo looks pale. */
  hasOwnColours(): boolean;
}

/** Null for files of other kinds. */
export function withoutNotes(file: Buffer): PlainPhoto | null {
  if (file.toString("latin1", 0, 2) === "\xff\xd8") return plainJpeg(file);
  return file.toString("latin1", 1, 8) === "PNG\r\n\x1a\n" ? plainPng(file) : null;
}

/** What a program hung on behind the picture goes, too: it may be a film of the same moment. */
function plainJpeg(file: Buffer): PlainPhoto {
  const kept: Buffer[] = [];
  let turn: number | undefined;
  let colours = 0;
  let profile: Buffer | undefined;
  let from = 0;
  let end = file.length;
  for (let at = file.indexOf(0xff, 2); at >= 0 && at + 4 <= file.length; at = file.indexOf(0xff, at)) {
    const kind = file[at + 1]!;
    if (kind === END) {
      end = at + 2;
      break;
    }
    if (standsAlone(kind)) {
      at += kind === 0xff ? 1 : 2;
      continue;
    }
    const next = at + 2 + file.readUInt16BE(at + 2);
    const content = file.subarray(at + 4, next);
    if (isFrame(kind)) colours = content[5] ?? 0;
    if (isProfile(kind, content) && content[PART] === 1) profile = content.subarray(PART + 2);
    if (isNote(kind, content)) {
      if (content.toString("latin1", 0, 6) === "Exif\0\0") turn ??= turnIn(content.subarray(6));
      kept.push(file.subarray(from, at));
      // Some programs write more than they say. Behind the file's first sign, it would hide what the file is.
      from = signFrom(file, next);
    }
    at = next;
  }
  const bytes = Buffer.concat([...kept, file.subarray(from, end)]);
  const hasOwnColours = () => profile !== undefined && !hasUsualColours(profile);
  return { type: "image/jpeg", bytes, turn: turn ?? 1, isCommon: bytes.at(-1) === END && colours < 4, hasOwnColours };
}

const END = 0xd9;

function signFrom(file: Buffer, at: number): number {
  const sign = file.indexOf(0xff, at);
  return sign < 0 ? file.length : sign;
}

/** Signs within the picture's data, which have no length. */
const standsAlone = (kind: number) => kind < 0x02 || kind === 0xff || (kind >= 0xd0 && kind <= 0xd7);

/** Tells how large the picture is, and of how many colours it is made. */
const isFrame = (kind: number) => kind >= 0xc0 && kind <= 0xcf && kind !== 0xc4 && kind !== 0xc8 && kind !== 0xcc;

/** Comments, and whatever programs add, but for the three that tell how to read the colours. */
const isNote = (kind: number, content: Buffer) =>
  kind === 0xfe || (kind >= 0xe1 && kind <= 0xef && kind !== 0xee && !isProfile(kind, content));

const isProfile = (kind: number, content: Buffer) => kind === 0xe2 && content.toString("latin1", 0, 11) === "ICC_PROFILE";

/** Long profiles come in several parts: where their number stands. */
const PART = 12;

const PNG_NOTES = ["eXIf", "tEXt", "zTXt", "iTXt", "tIME"];

function plainPng(file: Buffer): PlainPhoto {
  const kept = [file.subarray(0, 8)];
  let turn = 1;
  let isCommon = false;
  let profile: Buffer | undefined;
  for (let at = 8; at + 12 <= file.length; ) {
    const end = at + 12 + file.readUInt32BE(at);
    const kind = file.toString("latin1", at + 4, at + 8);
    if (kind === "eXIf") turn = turnIn(file.subarray(at + 8, end - 4));
    if (kind === "IEND") isCommon = true;
    if (kind === "iCCP") profile = file.subarray(at + 8, end - 4);
    if (!PNG_NOTES.includes(kind)) kept.push(file.subarray(at, end));
    at = end;
  }
  const hasOwnColours = () => profile !== undefined && !hasUsualColours(unpacked(profile));
  return { type: "image/png", bytes: Buffer.concat(kept), turn, isCommon, hasOwnColours };
}

/** Printers' profiles have some megabytes; what was made to fill the memory has thousands. */
const MOST_BYTES = 2 ** 24;

/** A profile behind its name; empty if it is damaged. */
function unpacked(content: Buffer): Buffer {
  try {
    return inflateSync(content.subarray(content.indexOf(0) + 2), { maxOutputLength: MOST_BYTES });
  } catch {
    return Buffer.alloc(0);
  }
}

const ORIENTATION = 0x0112;

function turnIn(notes: Buffer): number {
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
