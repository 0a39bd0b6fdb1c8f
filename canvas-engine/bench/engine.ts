/*
 * Draws the same records with the engine and with the bare object model, and gives the engine's
 * time as a share of the other's. The frame and serialising figures share one pair of canvases of
 * 500 objects; the drag figure draws its own pair with shadows. Both sides get the same page size
 * and background.
 */
import { Canvas, ELEMENT_FIELDS, type model } from "../src";
import * as bare from "../src/model/bare-library";
import { frame, startDrag } from "./parts/drag";
import { compare, type Figure } from "./parts/measure";
import { mixed, shadowed } from "./parts/pages";

// Taken whole: a bundler would leave out the kinds that only records name.
const library = { ...bare };

const SIZE = { width: 1000, height: 800 };

/** The engine's promised figures, on pages like those that people make. */
export async function bench(): Promise<Figure[]> {
  const boards = await drawTwice(mixed(500));
  // The entries are awaited from top to bottom. Dragging comes last because `drawTwice` replaces
  // the whole body, which takes the first pair out of the document.
  return [
    { name: "a frame of a page with 500 objects, to the bare object model's", limit: 1.1, ratio: await compare(() => frame(boards.engine), () => frame(boards.bare)) },
    {
      name: "serialising 500 objects, to the bare object model given the same fields",
      limit: 1.5,
      ratio: await compare(() => boards.engine.toObject(), () => boards.bare.toObject([...ELEMENT_FIELDS])),
    },
    { name: "a drag step among 300 objects with shadows, to the bare object model's", limit: 0.3, ratio: await dragging() },
  ];
}

/**
 * Both drags are begun before timing starts, so pressing and picking up the object cost neither
 * side anything. A warm-up and 12 rounds then make 13 steps on each.
 */
async function dragging(): Promise<number> {
  const boards = await drawTwice(shadowed(300));
  const dragEngine = startDrag(boards.engine);
  const dragBare = startDrag(boards.bare);
  return compare(dragEngine, dragBare, 12);
}

async function drawTwice(objects: model.ElementRecord[]): Promise<{ engine: model.Canvas; bare: bare.Canvas }> {
  document.body.innerHTML = '<canvas id="engine"></canvas><canvas id="bare"></canvas>';
  const engine = new Canvas();
  engine.setConfig({ enableContextMenu: false });
  const drawn = await engine.draw("engine", { ...SIZE, zoom: 1, objects, background: "#ffffff" });
  const plain = new library.Canvas("bare", { ...SIZE, targetFindTolerance: 10 });
  await plain.loadFromJSON({ objects, background: "#ffffff" });
  return { engine: drawn, bare: plain };
}
