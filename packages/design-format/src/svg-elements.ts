/** Comments, plain text and instructions: what looks like a tag in them is none. */
const NO_TAGS = /<(?:!--[^]*?(?:-->|$)|!\[CDATA\[[^]*?(?:\]\]>|$)|\?[^]*?(?:\?>|$))/g;
const NAME = /(?:[^\s:/>]*:)?([^\s/>]*)/y;
const ATTRIBUTE = /\s+([^\s=>"']+)\s*=\s*(?:"([^"]*)"|'([^']*)')/y;
const IS_EMPTY = /\s*\/>/y;

/** A drawing's elements by their place in it, from 0. */
export interface SvgElements {
  /** For each one the place after all that is in it. */
  ends: number[];
  ids: Map<string, number>;
  /** The ids that `<use>` elements repeat. */
  repeated: Map<number, string>;
}

/** Reads any file in one go, however it was made: none may hold up who asks. */
export function svgElements(svg: string): SvgElements {
  const ends: number[] = [];
  const ids = new Map<string, number>();
  const repeated = new Map<number, string>();
  const open: number[] = [];
  // No text and no attribute holds a "<".
  for (const tag of svg.replace(NO_TAGS, "").split("<").slice(1)) {
    if (tag.startsWith("/")) {
      const closed = open.pop();
      if (closed !== undefined) ends[closed] = ends.length;
    } else if (!tag.startsWith("!")) {
      const place = ends.push(0) - 1;
      const { name, id, href, isEmpty } = readTag(tag);
      if (id !== undefined && !ids.has(id)) ids.set(id, place);
      if (name === "use" && href) repeated.set(place, href.trim().slice(1));
      open.push(place);
      if (isEmpty) ends[open.pop()!] = ends.length;
    }
  }
  for (const place of open) ends[place] = ends.length;
  return { ends, ids, repeated };
}

function readTag(tag: string): { name: string; id?: string; href?: string; isEmpty: boolean } {
  let at = 0;
  const next = (pattern: RegExp) => {
    pattern.lastIndex = at;
    const found = pattern.exec(tag);
    if (found) at = pattern.lastIndex;
    return found;
  };
  const name = next(NAME)![1]!;
  const read: { id?: string; href?: string } = {};
  for (let found = next(ATTRIBUTE); found; found = next(ATTRIBUTE)) {
    const [, key = "", value = found[3]] = found;
    if (key === "id") read.id = value;
    else if (/(^|:)href$/.test(key)) read.href = value;
  }
  return { name, ...read, isEmpty: next(IS_EMPTY) !== null };
}
