import { TAGS } from "./tags";

const ATTRIBUTE = /([^\s"'=<>]+)=("[^"]*"|'[^']*')/g;

/** The SVG with the files that its pictures refer to in place of their addresses; those without a file stay. */
export async function inlineFiles(svg: string, fileAt: (address: string) => Promise<string | null>): Promise<string> {
  const pieces: (string | Promise<string>)[] = [];
  let end = 0;
  for (const { index: tag, 0: markup } of svg.matchAll(TAGS)) {
    if (!markup.includes("wenu://")) continue;
    for (const { index, 0: whole, 1: name, 2: value } of markup.matchAll(ATTRIBUTE)) {
      if (!/^(xlink:)?href$/.test(name!) || !value!.startsWith('"wenu://')) continue;
      const start = tag + index;
      const address = value!.slice(1, -1).replaceAll("&amp;", "&");
      pieces.push(svg.slice(end, start), fileAt(address).then((file) => (file ? `${name}="${file}"` : whole)));
      end = start + whole.length;
    }
  }
  return (await Promise.all([...pieces, svg.slice(end)])).join("");
}
