import { classRegistry, type FabricObject, FabricText } from "fabric";
import type { ElementRecord } from "./element-record";
import { expectDrawing } from "./first-drawing";
import { Placeholder } from "./placeholder";
import { noteStoredWidth } from "./stored-width";

export interface Abortable {
  signal?: AbortSignal;
  /** Makes what plays by itself, also inside groups; answers nothing for all other records. */
  animate?(record: ElementRecord): Promise<FabricObject> | undefined;
}

interface Kind {
  fromObject(record: object, options?: Abortable): Promise<unknown>;
}

/** Makes the object of a record, or a placeholder that keeps the record when that fails. */
export async function reviveObject(stored: ElementRecord, options?: Abortable): Promise<FabricObject> {
  const record = soundRecord(stored);
  try {
    const object = (await (options?.animate?.(record) ?? revive(record, options))) as FabricObject;
    noteStoredWidth(object, record);
    return expectDrawing(object, record);
  } catch (reason) {
    if (options?.signal?.aborted) throw reason;
    console.warn(`element kept without being drawn (${record.type}):`, reason);
    return new Placeholder(record);
  }
}

export const reviveObjects = (records: ElementRecord[], options?: Abortable): Promise<FabricObject[]> =>
  Promise.all(records.map((record) => reviveObject(record, options)));

const NUMBERS = new Set(["left", "top", "width", "height", "scaleX", "scaleY", "angle", "opacity", "strokeWidth", "skewX", "skewY", "fontSize", "charSpacing", "lineHeight", "strokeMiterLimit", "rx", "ry"]);
/** Other programs write null for what isn't there: then the kind's own holds. */
const NEVER_NULL = new Set(["paintFirst", "clipPath", "globalCompositeOperation"]);

/**
 * A number that once came out wrong is stored as null, and would keep the whole page from being drawn or stored.
 * A key that is an operation's name would take that operation away.
 */
function soundRecord(record: ElementRecord): ElementRecord {
  const entries = Object.entries(record);
  const sound = entries.every(isSound) ? record : (Object.fromEntries(entries.map(numberFromText).filter(isSound)) as ElementRecord);
  // It goes into written SVG as it is.
  if (sound.type === "circle") return { ...sound, radius: Number(sound["radius"]) || 0 };
  const path = sound["path"] as ElementRecord | ElementRecord[] | string | null | undefined;
  return path && typeof path === "object" && !Array.isArray(path) && path.type !== "path" ? { ...sound, path: { ...path, type: "path" } } : sound;
}

type Entry = [name: string, value: unknown];

function isSound([name, value]: Entry): boolean {
  if (NUMBERS.has(name)) return Number.isFinite(value);
  if (name === "strokeDashArray") return value === null || Array.isArray(value);
  if (NEVER_NULL.has(name)) return value !== null;
  if (name === "zunMineType") return value === null || typeof value === "string";
  return typeof (FabricText.prototype as unknown as Record<string, unknown>)[name] !== "function";
}

const numberFromText = ([name, value]: Entry): Entry => [name, NUMBERS.has(name) && typeof value === "string" && value.trim() ? Number(value) : value];

/** Revives what a record holds by kind: clip path, gradient, pattern, shadow, path. The rest stays as it is. */
export async function reviveFields(record: object, options?: Abortable): Promise<Record<string, unknown>> {
  const revived: Record<string, unknown> = { ...record };
  await Promise.all(
    Object.entries(record).map(async ([name, value]) => {
      if (name === "clipPath" && value) revived[name] = await reviveObject(value, options);
      else if (isRevivable(name, value)) revived[name] = await revive(value, options);
    }),
  );
  return revived;
}

// A style setting such as {type: "circle"} names a kind by chance.
const isRevivable = (name: string, value: ElementRecord | null) =>
  !name.startsWith("zun") && typeof value === "object" && value !== null && classRegistry.has(value.type);

const revive = (record: ElementRecord, options?: Abortable) =>
  classRegistry.getClass<Kind>(record.type).fromObject(record, options);
