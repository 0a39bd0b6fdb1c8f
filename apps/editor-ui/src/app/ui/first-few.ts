/** The first three of a list that may be long. */
export const firstFew = (names: string[], between = ", "): string => names.slice(0, 3).join(between) + (names.length > 3 ? "…" : "");
