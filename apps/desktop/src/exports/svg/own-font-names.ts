import type { InstalledFont } from "@wenucraft/design-format";
import { TAGS } from "./tags";

/** Names with marks that end a name elsewhere are left out. */
const USUAL = /^[\p{L}\p{M}\p{N} ._+&'!()-]+$/u;

const FAMILY = /font-family(?:="|: )((?:'|&quot;)?)([^'"&,;]*)\1/;

/** Texts name fonts by the app's numbers. Drawing programs pass over the fonts in a file, and find installed ones by their own names and cuts. */
export function withOwnFontNames(svg: string, embedded: { family: string; installed: InstalledFont | null }[]): string {
  const fonts = new Map(embedded.map(({ family, installed }) => [family, installed]));
  let ofText: InstalledFont | null | undefined;
  return svg.replace(TAGS, (tag) => {
    const family = FAMILY.exec(tag)?.[2];
    const own = fonts.get(family ?? "");
    if (tag.startsWith("<text")) ofText = own;
    const named = own && USUAL.test(own.family) ? tag.replace(FAMILY, (stack) => `${stack}, &quot;${own.family.replaceAll("&", "&amp;")}&quot;`) : tag;
    const font = family === undefined ? ofText : own;
    return tag.startsWith("<tspan") && font ? inCut(named, font) : named;
  });
}

/** Browsers embolden and slant no letters that are so already. */
function inCut(span: string, { isBold, isItalic }: InstalledFont): string {
  const cut = (isBold ? "font-weight: bold; " : "") + (isItalic ? "font-style: italic; " : "");
  return cut ? span.replace(/(?: style="([^"]*)")?>$/, (_, look = "") => ` style="${look}${cut}">`) : span;
}
