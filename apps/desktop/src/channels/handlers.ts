import type { Answer, RequestChannel } from "@wenucraft/bridge";

/**
 * One handler a channel. Arguments are what the page sent, unchecked; an error's message is shown to the person.
 */
export type Handlers = { [C in RequestChannel]: (...args: unknown[]) => Answer<C> | Promise<Answer<C>> };

export const asText = (value: unknown): string => (value === undefined || value === null ? "" : String(value));

export const asRecord = (value: unknown): Record<string, unknown> =>
  typeof value === "object" && value !== null ? (value as Record<string, unknown>) : {};

/** The fallback stands in for what is no number, and for 0. */
export const asNumber = (value: unknown, fallback: number): number => Number(value) || fallback;

/** Byte arrays arrive as such; a page may also have sent a list of byte values. */
export const asBytes = (value: unknown): Uint8Array =>
  value instanceof Uint8Array ? value : Array.isArray(value) ? Uint8Array.from(value as number[]) : new Uint8Array();
