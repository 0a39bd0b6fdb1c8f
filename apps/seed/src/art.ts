/** Takes a drawing apart: its texts, its plain shapes, and the rest as pictures cut to their own boxes. */
import { readFileSync } from "node:fs";

export type Box = [left: number, top: number, right: number, bottom: number];

export interface ArtNode {
  tag: string;
  attributes: Record<string, string>;
  text: string;
  markup: string;
}

export interface Art {
  width: number;
  height: number;
  nodes: ArtNode[];
  /** A picture of some of the nodes, twice as fine as the page so that it prints well. */
  cut(from: number, to: number, box: Box): Uint8Array;
}

export function readArt(name: string): Art {
  const source = readFileSync(new URL(`../art/${name}.svg`, import.meta.url), "utf8");
  const [, width, height] = /viewBox="0 0 (\d+) (\d+)"/.exec(source)!;
  const nodes = topLevel(source);
  const definitions = nodes.filter((node) => node.tag === "defs").map((node) => node.markup).join("");
  return {
    width: Number(width),
    height: Number(height),
    nodes,
    cut(from, to, [left, top, right, bottom]) {
      const drawn = nodes.slice(from, to + 1).filter((node) => node.tag !== "defs").map((node) => node.markup).join("");
      const [w, h] = [right - left, bottom - top];
      return Buffer.from(
        `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${left} ${top} ${w} ${h}" width="${w * 2}" height="${h * 2}">${definitions}${drawn}</svg>`,
      );
    },
  };
}

/** The drawings are our own and well formed, so that counting tags is enough. */
function topLevel(source: string): ArtNode[] {
  const nodes: ArtNode[] = [];
  const tags = /<(\/?)([a-zA-Z]+)((?:"[^"]*"|[^">])*?)(\/?)>/g;
  let depth = 0;
  let start = 0;
  let opening = { tag: "", attributes: "", end: 0 };
  for (let match = tags.exec(source); match; match = tags.exec(source)) {
    const [whole, closing, tag, attributes, selfClosing] = match;
    if (!closing) {
      if (depth === 1) {
        start = match.index;
        opening = { tag: tag!, attributes: attributes!, end: match.index + whole.length };
      }
      depth += 1;
    }
    if (!closing && !selfClosing) continue;
    depth -= 1;
    if (depth !== 1) continue;
    const end = match.index + whole.length;
    const text = selfClosing ? "" : source.slice(opening.end, match.index);
    nodes.push({ tag: opening.tag, attributes: readAttributes(opening.attributes), text: decode(text), markup: source.slice(start, end) });
  }
  return nodes;
}

export const readAttributes = (text: string): Record<string, string> =>
  Object.fromEntries([...text.matchAll(/([\w-]+)="([^"]*)"/g)].map(([, name, value]) => [name, decode(value!)]));

export const decode = (text: string) => text.replace(/&lt;/g, "<").replace(/&gt;/g, ">").replace(/&quot;/g, '"').replace(/&amp;/g, "&");
