/** All control characters but tabs and line breaks, halves of pairs, and two that are no characters. */
const FORBIDDEN = /[^\P{Cc}\t\n\r]|[\p{Cs}\ufffe\uffff]/gu;

/** The text without characters that XML can't hold in any form: with a single one in it, nothing opens the file. */
export const legalInXml = (text: string): string => text.replace(FORBIDDEN, "");
