import type { StaticCanvas } from "../model";

export const GenerateTheOppositeColor = {
  /** The inverse of a colour of three or six hexadecimal digits; black for any other. */
  invertColor(hex: string): string {
    const digits = hex.replace(/^#/, "").replace(/^(.)(.)(.)$/, "$1$1$2$2$3$3");
    if (!/^[0-9a-f]{6}$/i.test(digits)) return "#000000";
    return "#" + (0xffffff - parseInt(digits, 16)).toString(16).padStart(6, "0");
  },
};

/** A colour that stands out from the page. */
export function colorAgainst({ backgroundColor }: StaticCanvas): string {
  return GenerateTheOppositeColor.invertColor(typeof backgroundColor === "string" ? backgroundColor || "#fff" : "");
}
