/** A text as a name that every file system takes; the fallback when nothing is left of it. */
export const fileNameFrom = (text: string, length: number, fallback: string): string =>
  text.replace(/[\\/:*?"<>|]+/g, "-").trim().slice(0, length) || fallback;

/** Plain letters only, for names that scripts handle. */
export const plainFileName = (text: string): string => text.replace(/[^A-Za-z0-9_.-]+/g, "_");
