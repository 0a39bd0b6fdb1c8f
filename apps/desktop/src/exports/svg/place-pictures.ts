import { TAGS } from "./tags";

export interface PlacedPicture {
  address: string;
  /** What its file's notes told before they were taken out. */
  turn: number;
}

const ATTRIBUTE = /([^\s"'=<>]+)=("[^"]*"|'[^']*')/g;
const END = "</image>";

/**
 * The drawing with the addresses that its pictures have from now on. Those without one are left out:
 * no program that opens the drawing may follow the old ones.
 */
export async function placePictures(svg: string, place: (address: string) => Promise<PlacedPicture | null>): Promise<string> {
  const pieces: (string | Promise<string>)[] = [];
  let end = 0;
  for (const { index, 0: tag } of svg.matchAll(TAGS)) {
    if (!tag.includes("href=")) continue;
    const link = Array.from(tag.matchAll(ATTRIBUTE)).find(([, name, value]) => isLink(name!, value!));
    if (!link) continue;
    const picture = place(link[2]!.slice(1, -1).replaceAll("&amp;", "&"));
    const element = svg.startsWith(END, index + tag.length) ? tag + END : tag;
    pieces.push(svg.slice(end, index), picture.then((found) => withPicture(element, found)));
    end = index + element.length;
  }
  return (await Promise.all([...pieces, svg.slice(end)])).join("");
}

const isLink = (name: string, value: string) => /^(xlink:)?href$/.test(name) && !/^.(#|data:)/.test(value);

function withPicture(element: string, picture: PlacedPicture | null): string {
  const placed = element.replace(ATTRIBUTE, (whole, name: string, value: string) => {
    if (!isLink(name, value)) return whole;
    return picture ? `${name}="${picture.address}"` : "";
  });
  const turn = picture && TURNS[picture.turn];
  return turn ? turned(placed, turn) : placed;
}

/** For the turns that cameras note, what sets a picture of one by one upright. */
const TURNS: Record<number, string> = {
  2: "-1 0 0 1 1 0", 3: "-1 0 0 -1 1 1", 4: "1 0 0 -1 0 1", 5: "0 1 1 0 0 0", 6: "0 1 -1 0 1 0", 7: "0 -1 -1 0 1 1", 8: "0 -1 1 0 0 1",
};

/** What masks a picture or gives it a shadow is around it, and isn't turned along. */
function turned(element: string, turn: string): string {
  const look = new Map(Array.from(element.matchAll(ATTRIBUTE), ([, name, value]) => [name!, value!.slice(1, -1)]));
  const take = (name: string) => {
    const value = look.get(name);
    look.delete(name);
    return value;
  };
  const [x = 0, y = 0, width, height, address] = ["x", "y", "width", "height", "xlink:href"].map(take);
  const attributes = [...look].map(([name, value]) => ` ${name}="${value}"`).join("");
  return `<g${attributes}><image width="1" height="1" preserveAspectRatio="none" transform="translate(${x} ${y}) scale(${width} ${height}) matrix(${turn})" xlink:href="${address}"></image></g>`;
}

/** Asks for each address once. */
export function once<T>(ask: (address: string) => Promise<T>): (address: string) => Promise<T> {
  const known = new Map<string, Promise<T>>();
  return (address) => {
    const answer = known.get(address) ?? ask(address);
    known.set(address, answer);
    return answer;
  };
}
