/** A value on its way between the processes: JSON text, and the byte arrays that it refers to. */
export interface Parcel {
  text: string;
  bytes: Uint8Array[];
}

/**
 * Copies records, lists, texts, numbers and byte arrays at any depth.
 * It also runs in pages, as text: it may use nothing from outside itself.
 */
export function parcels() {
  const mark = "$shell";

  function pack(value: unknown): Parcel {
    const bytes: Uint8Array[] = [];
    const replace = (value: unknown, depth: number): unknown => {
      if (value === undefined || (typeof value === "number" && !Number.isFinite(value))) return { [mark]: String(value) };
      if (typeof value !== "object" || value === null) return value;
      if (value instanceof ArrayBuffer) return { [mark]: bytes.push(new Uint8Array(value)) - 1 };
      if (ArrayBuffer.isView(value)) return { [mark]: bytes.push(new Uint8Array(value.buffer, value.byteOffset, value.byteLength)) - 1 };
      if (depth > 1000) throw new Error("A value that refers to itself can't be copied.");
      // Most records hold nothing special and are passed on as they are.
      let copy: Record<string, unknown> | unknown[] | null = null;
      for (const key of Object.keys(value)) {
        const member = (value as Record<string, unknown>)[key];
        if (member === undefined && !Array.isArray(value)) continue;
        const replaced = replace(member, depth + 1);
        if (replaced === member) continue;
        copy ??= Array.isArray(value) ? [...value] : { ...value };
        (copy as Record<string, unknown>)[key] = replaced;
      }
      return copy ?? value;
    };
    return { text: JSON.stringify(replace(value, 0)) ?? `{"${mark}":"undefined"}`, bytes };
  }

  function unpack({ text, bytes }: Parcel): unknown {
    const revive = (value: unknown): unknown => {
      if (typeof value !== "object" || value === null) return value;
      const marked = (value as Record<string, unknown>)[mark];
      if (typeof marked === "number") return bytes[marked];
      if (marked !== undefined) return marked === "undefined" ? undefined : Number(marked);
      for (const key of Object.keys(value)) {
        const record = value as Record<string, unknown>;
        record[key] = revive(record[key]);
      }
      return value;
    };
    const value: unknown = JSON.parse(text);
    return text.includes(`"${mark}":`) ? revive(value) : value;
  }

  return { pack, unpack };
}
