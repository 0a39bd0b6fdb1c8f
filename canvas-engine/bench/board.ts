/*
 * Compares zooming and dragging at 800 % with the same steps on a small page at 100 %. `onBoard`
 * gives each engine its own scrolling window, and `compare` then runs the two sides in turn. Each
 * round of the loop draws a new pair of boards.
 */
import { Canvas } from "../src";
import { frame, startDrag } from "./parts/drag";
import { compare, type Figure } from "./parts/measure";
import { mixed } from "./parts/pages";

interface Size {
  width: number;
  height: number;
}

const SMALL = { width: 900, height: 1200 };
const LARGE = { width: 4000, height: 4000 };

/** What a person does on a page that is much larger than the window, to the same on a small page at its own size. */
export async function bench(): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const [name, size] of [["a 900 × 1200 page", SMALL], ["a 4000 × 4000 page", LARGE]] as const) {
    const plain = await onBoard(SMALL, 1);
    const close = await onBoard(size, 8);
    figures.push({ name: `a step of the zoom at 800 % on ${name}, to the small one at 100 %`, limit: 2, ratio: await compare(zooming(close, size, 8), zooming(plain, SMALL, 1)) });
    // The zoom figure has to be finished first: its warm-up and 25 rounds make 26 steps, an even
    // number, so both boards are back at their full zoom when the drag starts.
    figures.push({ name: `a drag step at 800 % on ${name}, to the small one at 100 %`, limit: 2, ratio: await compare(startDrag(close.canvas!), startDrag(plain.canvas!), 12) });
  }
  return figures;
}

/** With the element that will be dragged in sight. */
async function onBoard(size: Size, zoom: number): Promise<Canvas> {
  const board = document.body.appendChild(document.createElement("div"));
  board.style.cssText = "position:fixed;inset:48px 240px 41px 0;overflow:auto";
  // Earlier boards stay in the document, so the growing count keeps the ids apart.
  const id = `board-${document.querySelectorAll("canvas").length}`;
  board.innerHTML = `<canvas id="${id}"></canvas>`;
  const engine = new Canvas();
  engine.setConfig({ enableContextMenu: false, board });
  const canvas = await engine.draw(id, { ...size, zoom, objects: mixed(300), background: "#ffffff" });
  const { x, y } = canvas.item(150).getCenterPoint();
  // Page units times zoom give scroll pixels, and half the window is taken off to centre the
  // object: a centre at 400 under zoom 8 lies at 3200, so a window 1000 wide scrolls to 2700.
  board.scrollTo(x * zoom - board.clientWidth / 2, y * zoom - board.clientHeight / 2);
  engine.followSight();
  return engine;
}

/**
 * Odd steps go to 95 % of the zoom and even ones back, 7.6 and 8 for a zoom of 8, so every call is
 * a real change.
 */
function zooming(engine: Canvas, size: Size, zoom: number): () => void {
  let step = 0;
  return () => {
    step += 1;
    engine.setDimensions({ ...size, zoom: zoom * (step % 2 ? 0.95 : 1) });
    frame(engine.canvas!);
  };
}
