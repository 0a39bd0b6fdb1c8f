/*
 * Measures the engine's image patterns, curved text, layered text and picture effects, all on one
 * shared board. The order of the figures matters: the drag count needs the 150 objects the board
 * was drawn with, while the later ones empty the board through `drawAlone` or swap its object
 * list. Most figures are ratios of two timings; the first is a plain count.
 */
import { Canvas, canvasOf, model } from "../src";
import { CurvedText } from "../src/lib/curved-text/curved-text";
import { ImagePattern } from "../src/lib/patterns/image-pattern";
import { frame, startDrag } from "./parts/drag";
import { compare, type Figure } from "./parts/measure";
import { mixed } from "./parts/pages";

const SIZE = { width: 1000, height: 800 };

/** The promised figures of the engine's own kinds of object. */
export async function bench(): Promise<Figure[]> {
  document.body.innerHTML = '<canvas id="board"></canvas>';
  const engine = new Canvas();
  engine.setConfig({ enableContextMenu: false });
  const board = await engine.draw("board", { ...SIZE, zoom: 1, objects: mixed(150) });
  return [
    { name: "objects made by a drag step of a pattern with 8,000 tiles", limit: 0, unit: "objects", ratio: madeByDragging(board) },
    { name: "laying four times as many tiles, and drawing them", limit: 5, ratio: await moreTiles(board) },
    { name: "laying 160 curved letters and drawing them, to 40", limit: 5, ratio: await compare(curvedLetters(board, 160), curvedLetters(board, 40)) },
    { name: "drawing 20 texts with three strokes and three shadows again, to one of each", limit: 1, ratio: await drawingLayersAgain(board) },
    { name: "drawing a picture with effects again, to the first time", limit: 0.1, ratio: await drawingEffectsAgain(board) },
  ];
}

/**
 * The board holds indexes 0 to 149, so the added pattern lands at 150, the index that `startDrag`
 * takes hold of. One step runs before the count, which keeps whatever only the first step makes
 * out of the figure.
 */
function madeByDragging(board: model.Canvas): number {
  board.add(patternOf(10));
  const drag = startDrag(board);
  drag();
  return objectsMadeBy(drag);
}

/** Every object takes its defaults from its class as it is made. */
function objectsMadeBy(action: () => void): number {
  const defaults = model.BaseFabricObject.ownDefaults;
  let made = 0;
  // For the length of the action the property becomes a getter that counts its reads and still
  // hands out the same defaults. It stays configurable so that the plain value can be put back
  // afterwards.
  Object.defineProperty(model.BaseFabricObject, "ownDefaults", { configurable: true, get: () => (made++, defaults) });
  action();
  Object.defineProperty(model.BaseFabricObject, "ownDefaults", { configurable: true, writable: true, value: defaults });
  return made;
}

function moreTiles(board: model.Canvas): Promise<number> {
  // A page of 1000 × 800 holds 800,000 / 10² = 8,000 tiles or 800,000 / 20² = 2,000, hence four
  // times as many. Each call lays the tiles again, so the laying is timed along with the drawing.
  const [many, few] = [10, 20].map((side) => {
    const pattern = patternOf(side);
    return () => {
      pattern.reCreateObjects();
      drawAlone(board, pattern);
    };
  });
  return compare(many, few);
}

/** On this page, squares of 10 make 8,000 tiles and squares of 20 make 2,000. */
const patternOf = (side: number) => new ImagePattern(square(side), { left: 500, top: 400, strokeWidth: 0 });

/**
 * The repeated word is 8 characters long with its space, so 160 gives 20 repeats and 40 gives 5. A
 * count should be a multiple of 8, as `repeat` drops a fraction.
 */
function curvedLetters(board: model.Canvas, count: number): () => void {
  const text = new CurvedText("", { radius: 300, fontSize: 20, left: 100, top: 100 });
  return () => {
    text.setText("");
    text.setText("letters ".repeat(count / 8));
    drawAlone(board, text);
  };
}

function drawingEffectsAgain(board: model.Canvas): Promise<number> {
  const zunStyles = { strokeChecked: true, strokeValue: 20, strokeColor: "#ffffff", gradientChecked: true };
  const picture = new model.FabricImage(square(600), { left: 100, top: 100, zunStyles });
  // The reference grows the stroke by 0.01 on each call, 20.01, then 20.02, so no result kept for
  // the same styles can serve it. The steps are tiny so that the amount of work hardly changes
  // between rounds.
  let width = 20;
  return compare(
    () => drawAlone(board, picture),
    () => {
      picture.zunStyles = { ...zunStyles, strokeValue: (width += 0.01) };
      drawAlone(board, picture);
    },
  );
}

async function drawingLayersAgain(board: model.Canvas): Promise<number> {
  const texts = (zunStyles: object) =>
    Array.from({ length: 20 }, (_text, index) => {
      const shadow = new model.Shadow({ color: "#000000", blur: 6, offsetX: 6, offsetY: 6 });
      // The texts stand in four columns and five rows: index 19 goes to left 3 × 240 = 720 and top
      // 4 × 150 = 600, which keeps them on the page.
      const text = new model.Textbox("Happy Birthday", { left: (index % 4) * 240, top: Math.floor(index / 4) * 150, width: 230, fontSize: 32, fill: "#cc6600", stroke: "#ffffff", strokeWidth: 2, paintFirst: "stroke", shadow });
      return text.set({ zunStyles }) as model.Textbox;
    });
  // Two layers of each sort come on top of the stroke and shadow that each text already has, which
  // makes three of each.
  const layered = texts({
    strokeLayers: [{ color: "#0000ff", width: 6 }, { color: "#00aa00", width: 10 }],
    shadowLayers: [{ color: "#000000", x: 10, y: 10, blur: 6 }, { color: "#000000", x: 14, y: 14, blur: 6 }],
  });
  const plain = texts({});
  const draw = (objects: model.FabricObject[]) => () => {
    // Without the cost of putting them there.
    board._objects = objects;
    // The canvas keeps its list of what to render between frames; unless that is dropped, it would
    // go on drawing the previous set of texts.
    board["_objectsToRender"] = undefined;
    frame(board);
  };
  // Since the objects never pass through `add`, they have to be told their canvas here.
  for (const object of [...layered, ...plain]) object.canvas = board;
  return compare(draw(layered), draw(plain));
}

/**
 * Emptying and refilling the board falls within the timed work, on both sides alike.
 */
function drawAlone(board: model.Canvas, object: model.FabricObject): void {
  board.remove(...board.getObjects());
  board.add(object);
  frame(board);
}

/**
 * Only 80 % of each side is filled, 480 of 600 for instance, which leaves a strip at the right and
 * bottom without colour.
 */
function square(side: number): HTMLCanvasElement {
  const [surface, ctx] = canvasOf(side, side);
  ctx.fillStyle = "#cc6600";
  ctx.fillRect(0, 0, side * 0.8, side * 0.8);
  return surface;
}
