/**
 * The DevTools protocol's binary form (CBOR with every record and list in an envelope that tells its length).
 * Beside JSON it spares the bytes of pictures their detour over base64, which cost more than loading them.
 */

const ENVELOPE = [0xd8, 0x18, 0x5a] as const;
const HEADER = ENVELOPE.length + 4;
const MAP = 0xbf;
const LIST = 0x9f;
const END = 0xff;
const BINARY = 0xd6;
const FALSE = 0xf4;
const TRUE = 0xf5;
const NULL = 0xf6;
const DOUBLE = 0xfb;
enum Kind { Unsigned, Negative, Utf16, Utf8 }

/** Above this, bytes are passed on as they are instead of being copied into the message. */
const COPIED = 16 * 1024;

/** How long the message is that begins here; null while too little of it has arrived to tell. */
export function messageLength(start: Buffer): number | null {
  return start.length < HEADER ? null : HEADER + start.readUInt32BE(ENVELOPE.length);
}

/** The message as buffers to write one after the other. */
export function encode(message: object): Buffer[] {
  let buffer = Buffer.allocUnsafe(4096);
  let used = 0;
  let passed = 0;
  const inserts: { at: number; bytes: Uint8Array }[] = [];

  const reserve = (size: number): number => {
    if (used + size > buffer.length) buffer = Buffer.concat([buffer.subarray(0, used)], Math.max(buffer.length * 2, used + size));
    used += size;
    return used - size;
  };
  // The buffer may be replaced by a larger one while room is made, so the place is always taken first.
  const byte = (value: number) => {
    const at = reserve(1);
    buffer[at] = value;
  };
  const head = (kind: number, value: number) => {
    if (value < 24) return byte((kind << 5) | value);
    byte((kind << 5) | 26);
    const at = reserve(4);
    buffer.writeUInt32BE(value, at);
  };
  const text = (value: string) => {
    const length = Buffer.byteLength(value);
    head(Kind.Utf8, length);
    const at = reserve(length);
    buffer.write(value, at);
  };
  const binary = (value: Uint8Array) => {
    byte(BINARY);
    head(Kind.Utf16, value.length);
    if (value.length <= COPIED) {
      const at = reserve(value.length);
      return buffer.set(value, at);
    }
    inserts.push({ at: used, bytes: value });
    passed += value.length;
  };
  const enveloped = (opening: number, members: () => void) => {
    ENVELOPE.forEach(byte);
    const length = reserve(4);
    const start = used + passed;
    byte(opening);
    members();
    byte(END);
    buffer.writeUInt32BE(used + passed - start, length);
  };
  const write = (value: unknown): void => {
    if (typeof value === "string") text(value);
    else if (typeof value === "boolean") byte(value ? TRUE : FALSE);
    else if (typeof value === "number") {
      if (Number.isInteger(value) && value >= -(2 ** 31) && value < 2 ** 31) return value < 0 ? head(Kind.Negative, -1 - value) : head(Kind.Unsigned, value);
      byte(DOUBLE);
      const at = reserve(8);
      buffer.writeDoubleBE(value, at);
    } else if (value instanceof Uint8Array) binary(value);
    else if (Array.isArray(value)) enveloped(LIST, () => value.forEach(write));
    else if (value) {
      enveloped(MAP, () => {
        for (const [key, member] of Object.entries(value)) {
          if (member === undefined) continue;
          text(key);
          write(member);
        }
      });
    } else byte(NULL);
  };

  write(message);
  const parts: Buffer[] = [];
  let from = 0;
  for (const { at, bytes } of inserts) {
    parts.push(buffer.subarray(from, at), Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength));
    from = at;
  }
  parts.push(buffer.subarray(from, used));
  return parts;
}

export function decode(message: Buffer): unknown {
  let at = 0;

  const size = (info: number): number => {
    if (info < 24) return info;
    const bytes = 2 ** (info - 24);
    at += bytes;
    return bytes === 8 ? Number(message.readBigUInt64BE(at - 8)) : message.readUIntBE(at - bytes, bytes);
  };
  const read = (): unknown => {
    const first = message[at++]!;
    switch (first) {
      case ENVELOPE[0]:
        at += HEADER - 1;
        return read();
      case MAP: {
        const record: Record<string, unknown> = {};
        while (message[at] !== END) {
          const key = read() as string;
          record[key] = read();
        }
        at++;
        return record;
      }
      case LIST: {
        const list: unknown[] = [];
        while (message[at] !== END) list.push(read());
        at++;
        return list;
      }
      case FALSE:
        return false;
      case TRUE:
        return true;
      case NULL:
        return null;
      case DOUBLE:
        at += 8;
        return message.readDoubleBE(at - 8);
    }
    if (first === BINARY) {
      const length = size(message[at++]! & 31);
      at += length;
      return message.subarray(at - length, at);
    }
    const value = size(first & 31);
    const kind = first >> 5;
    if (kind === Kind.Unsigned) return value;
    if (kind === Kind.Negative) return -1 - value;
    at += value;
    return message.toString(kind === Kind.Utf8 ? "utf8" : "utf16le", at - value, at);
  };

  return read();
}
