import { Canvas as Engine, type CanvasData, type model } from "@wenucraft/canvas-engine";
import type { DesignPage } from "@wenucraft/design-format";
import { frame, startDrag } from "../../../canvas-engine/bench/parts/drag";
import { compare, type Figure } from "../../../canvas-engine/bench/parts/measure";
import { mixed, shadowed } from "../../../canvas-engine/bench/parts/pages";
import { encodePicture } from "../src/app/export/encode-picture";
import { testDesign } from "../src/app/state/test-design";
import { openDesign } from "../src/app/state/testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

/** What the editor's state adds to the engine's own work. */
export async function bench(): Promise<Figure[]> {
  return [
    { name: "opening a design of 20 elements until its page is painted, to the engine's own load", limit: 1.5, ratio: await opening() },
    ...(await undoing()),
    ...(await shaping()),
    { name: "a drag step among 300 objects, to the engine's own", limit: 1.2, ratio: await dragging() },
    { name: "Quick Export of one among 300 elements, to the same element on a page of its own", limit: 1.2, ratio: await exportingOne() },
  ];
}

async function opening(): Promise<number> {
  const boards = await openTwice(20);
  const opened = testDesign({ pages: [{ elements: mixed(20) }] });
  return compare(
    async () => {
      boards.editor.store.open(opened);
      await boards.editor.draw();
      readScreens(boards.editor);
      frame(boards.editor.canvas);
    },
    async () => {
      await boards.engine.update(boards.data);
      frame(boards.engine.canvas!);
    },
  );
}

async function undoing(): Promise<Figure[]> {
  const { editor, engine } = await openTwice(300);
  const page = engine.canvas!.toJSON();
  const { bridge } = editor;
  let step = 0;
  bridge.selectLayer("object-0");
  const recorded = await compare(
    () => {
      bridge.apply({ left: (step += 1) });
      readScreens(editor);
    },
    () => JSON.stringify(engine.canvas!.toJSON()),
  );
  const undone = await compare(
    async () => {
      await (bridge.canUndo() ? bridge.undo() : bridge.redo());
      readScreens(editor);
    },
    async () => {
      await engine.update({ ...(page as object), width: 1000, height: 800, zoom: 1 } as CanvasData);
      engine.canvas!.renderAll();
    },
  );
  return [
    { name: "recording an undo step of 300 objects, to one serialisation", limit: 2, ratio: recorded },
    { name: "undoing a change to one of 300 objects, to loading the page", limit: 0.2, ratio: undone },
  ];
}

async function dragging(): Promise<number> {
  const { editor, engine } = await openTwice(300);
  editor.bridge.setGuides({ v: [100, 500], h: [400] });
  // One step alone takes a few ticks of the page's clock.
  const twenty = (step: () => void) => () => {
    for (let count = 0; count < 20; count += 1) step();
  };
  return compare(twenty(startDrag(editor.canvas)), twenty(startDrag(engine.canvas!)), 101);
}

async function exportingOne(): Promise<number> {
  const elements = mixed(300) as DesignPage["elements"];
  const exporter = async (page: DesignPage["elements"]) => {
    const { bridge } = await openDesign([{ elements: page }]);
    bridge.selectLayer("object-101");
    return async () => encodePicture(bridge.drawSelected(3)!, "png");
  };
  return compare(await exporter(elements), await exporter([elements[101]!]), 101);
}

/** Sliders and dots on the board: the whole page isn't drawn for each of their steps. */
async function shaping(): Promise<Figure[]> {
  const elements = [
    ...shadowed(300),
    { type: "textbox", id: "text", text: "Happy Birthday", left: 200, top: 300, width: 400, fontSize: 48, fill: "#222222", zunElementType: "text" },
  ] as DesignPage["elements"];
  const editor = await openDesign([{ elements }], {}, { width: 1000, height: 800 });
  const { bridge, canvas } = editor;
  // Beside the board, which goes on with what it has drawn once.
  const drawAll = () => canvas.toCanvasElement().getContext("2d")!.getImageData(0, 0, 1, 1);
  let step = 0;
  const figure = async (name: string, id: string, change: (value: number) => void): Promise<Figure> => {
    bridge.selectLayer(id);
    const live = () => {
      change((step += 1) % 40);
      readScreens(editor);
      frame(canvas);
    };
    return { name: `a live step of ${name} among 300 objects with shadows, to drawing the whole page`, limit: 0.2, ratio: await compare(live, drawAll, 15) };
  };
  const corner = await figure("a corner", "object-150", (value) => bridge.setCornerRadius(value / 2, false));
  const stroke = await figure("a stroke's width", "text", (value) => bridge.setStroke({ on: true, width: value }, false));
  const letter = await figure("typing", "text", (value) => type(editor.object("text") as model.IText, "Birthday".slice(value % 8)));
  bridge.setCurved(true);
  const curve = await figure("a curve", "text", (value) => bridge.setCurve({ radius: 200 + value }, false));
  bridge.setCurved(false);
  bridge.setTextPath(true);
  const path = await figure("a path", "text", (value) => bridge.setTextPathShape({ radius: 20 + value }, false));
  return [corner, stroke, letter, curve, path];
}

/** As by the keyboard, in place of all that the text says. */
function type(text: model.IText, words: string): void {
  if (!text.isEditing) text.enterEditing();
  text.hiddenTextarea!.value = words;
  text.hiddenTextarea!.dispatchEvent(new InputEvent("input"));
}

/** The same page in the editor's state and on the engine alone. */
async function openTwice(count: number): Promise<{ editor: Open; engine: Engine; data: CanvasData }> {
  const elements = mixed(count) as DesignPage["elements"];
  const editor = await openDesign([{ elements }]);
  const { width, height } = editor.store.document()!;
  const data = { width, height, zoom: 1, objects: elements } as CanvasData;
  document.body.appendChild(document.createElement("canvas")).id = `engine-${count}-${document.querySelectorAll("canvas").length}`;
  const engine = new Engine();
  engine.setConfig({ enableContextMenu: false, isForEditing: true });
  await engine.draw(document.body.lastElementChild!.id, data);
  return { editor, engine, data };
}

/** Screens show all of this after each change. */
function readScreens({ bridge }: Open): void {
  bridge.selection();
  bridge.layers();
  bridge.background();
}
