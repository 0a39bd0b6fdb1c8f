import type { DesignListRow } from "@wenucraft/bridge";
import { type Figure, median } from "../../../canvas-engine/bench/parts/measure";
import { frame, painted, startScreens } from "./parts/screens";

const DESIGNS = 5000;

/** The first searches also warm the page up. */
const UNCOUNTED = 10;

/** How soon the library shows what was found, in the built page on a host with many designs. */
export async function bench(): Promise<Figure[]> {
  const answered = openPage(await library());
  await shown("Design 0");
  const search = document.querySelector<HTMLInputElement>("wenu-library .bar input")!;
  const found: number[] = [];
  const plain: number[] = [];
  for (let round = 10; round < 50; round += 1) {
    search.value = `design ${round}`;
    search.dispatchEvent(new Event("input"));
    found.push((await shown(`Design ${round}`)) - answered());
    plain.push(await plainList());
  }
  const ratio = median(found.slice(UNCOUNTED)) / median(plain.slice(UNCOUNTED));
  return [{ name: `from the answer to a search of ${DESIGNS} designs until its list is painted, to the same covers and names without the app`, limit: 3, ratio }];
}

/** Milliseconds in which the browser alone lays out and paints what the library lists. */
async function plainList(): Promise<number> {
  const grid = document.querySelector("wenu-library .grid")!;
  const rows = Array.from(grid.children, (card) => ({ cover: card.querySelector("img")!.src, name: card.querySelector(".name")!.textContent }));
  const start = performance.now();
  const list = Object.assign(document.createElement("ul"), { className: "frames" });
  for (const { cover, name } of rows) {
    const tile = list.appendChild(document.createElement("li"));
    tile.append(Object.assign(new Image(150), { src: cover }), name);
  }
  grid.before(list);
  await frame();
  const time = (await painted()) - start;
  list.remove();
  return time;
}

/** Starts the app's own screens here; answers when the host last answered. */
function openPage(designs: DesignListRow[]): () => number {
  let answered = 0;
  const find = (text?: string | null) => designs.filter(({ name }) => name.toLowerCase().startsWith(text ?? ""));
  startScreens({
    listDesigns: async (text, { limit = 60, offset = 0 } = {}) => {
      const page = find(text).slice(offset, offset + limit);
      answered = performance.now();
      return page;
    },
    countDesigns: async (text) => {
      const { length } = find(text);
      answered = performance.now();
      return length;
    },
  });
  return () => answered;
}

async function library(): Promise<DesignListRow[]> {
  const covers = await Promise.all(Array.from({ length: 12 }, (_, index) => cover(index * 30)));
  return Array.from({ length: DESIGNS }, (_, index) => ({
    id: `wenu_${index}`, name: `Design ${index}`, width: 750, height: 1050, pageCount: 1, origin: null, importedAt: "", snippet: null, cover: covers[index % covers.length]!,
  }));
}

async function cover(hue: number): Promise<string> {
  const canvas = new OffscreenCanvas(366, 512);
  const pen = canvas.getContext("2d")!;
  pen.fillStyle = `hsl(${hue} 60% 60%)`;
  pen.fillRect(0, 0, 366, 512);
  return URL.createObjectURL(await canvas.convertToBlob({ type: "image/jpeg" }));
}

/** When the list that begins with this design has been painted. */
async function shown(first: string): Promise<number> {
  do await frame();
  while (document.querySelector("wenu-library .card .name")?.textContent !== first);
  return painted();
}
