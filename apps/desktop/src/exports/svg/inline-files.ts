import { TAGS } from "./tags";

const ATTRIBUTE = /([^\s"'=<>]+)=("[^"]*"|'[^']*')/g;

/**
 * The SVG with the files that its pictures refer to in place of their addresses. Those without a file are left out:
 * no program that opens the SVG may follow them.
 */
export async function inlineFiles(svg: string, fileAt: (address: string) => Promise<string | null>): Promise<string> {
  const pieces: (string | Promise<string>)[] = [];
  let end = 0;
  for (const { index: tag, 0: markup } of svg.matchAll(TAGS)) {
    if (!markup.includes("href=")) continue;
    for (const { index, 0: whole, 1: name, 2: value } of markup.matchAll(ATTRIBUTE)) {
      if (!/^(xlink:)?href$/.test(name!) || /^.(#|data:)/.test(value!)) continue;
      const address = value!.slice(1, -1).replaceAll("&amp;", "&");
      const start = tag + index;
      pieces.push(svg.slice(end, start), fileAt(address).then((file) => (file ? `${name}="${file}"` : "")));
      end = start + whole.length;
    }
  }
  return (await Promise.all([...pieces, svg.slice(end)])).join("");
}
