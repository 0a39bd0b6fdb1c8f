/*
 * Times one frame of a 20-page film against the engine drawing the same 30 elements as a single
 * page. Every film page has equal contents, so a ratio above 1 shows what playing adds to plain
 * drawing.
 */
import { Canvas, type CanvasData } from "../src";
import { CanvasMedia } from "../src/motion";
import { frame } from "./parts/drag";
import { compare, type Figure } from "./parts/measure";
import { mixed } from "./parts/pages";

const SIZE = { width: 1000, height: 800 };
const PAGES = 20;
const SECONDS = 3;

/** What the other pages of a film cost the one that plays. */
export async function bench(): Promise<Figure[]> {
  document.body.innerHTML = '<canvas id="board"></canvas>';
  const elements = mixed(30).map((record) => ({ ...record, zunAnimationType: "none" }));
  const engine = new Canvas();
  engine.setConfig({ enableContextMenu: false });
  const board = await engine.draw("board", { ...SIZE, zoom: 1, objects: elements, background: "#ffffff" } as CanvasData);

  const pages = Array.from({ length: PAGES }, (_, index) => ({ page_num: index + 1, elements, background: "#ffffff", effect: "effect1", time: SECONDS }));
  const media = await CanvasMedia.open(document.createElement("canvas"), { pages, canvas_width: SIZE.width, canvas_height: SIZE.height });
  // Playing starts at 20 / 2 × 3 = 30 seconds, in the middle of the film. The warm-up and 100
  // rounds add 101 × 0.01, ending at 31.01, which is less than the 3 seconds of one page.
  let second = (PAGES / 2) * SECONDS;
  const playing = () => {
    second += 0.01;
    media.draw(second);
    // Reading a pixel forces the queued drawing to happen, as `frame` does for the other side.
    media.stage.getContext().getImageData(0, 0, 1, 1);
  };
  return [{ name: "a frame while a design of 20 pages plays, to drawing that page alone", limit: 1.2, ratio: await compare(playing, () => frame(board), 100) }];
}
