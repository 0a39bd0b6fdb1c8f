/** The first `most` characters of a text; one that takes two places, such as an emoji, is never cut in half. */
export const cutText = (text: string, most: number): string => text.slice(0, most).replace(/[\ud800-\udbff]$/, "");
