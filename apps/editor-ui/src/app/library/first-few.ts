/** The first three of a list that may be long. */
export const firstFew = (names: string[]): string => names.slice(0, 3).join(", ") + (names.length > 3 ? "…" : "");
