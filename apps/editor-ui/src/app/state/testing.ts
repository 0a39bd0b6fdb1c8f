import { Canvas as Engine, canvasOf, filterAsShown, model } from "@wenucraft/canvas-engine";
import type { DesignPage, ElementRecord } from "@wenucraft/design-format";
import { type CanvasBridge, createCanvasBridge } from "./canvas-bridge";
import { DesignStore } from "./design-store";
import { FontRegistry } from "./fonts/font-registry";
import type { PlatformBridge } from "./platform-bridge";
import { testDesign } from "./test-design";

let canvases = 0;

export const shape = (id: string, more: Partial<ElementRecord> = {}): ElementRecord => ({
  type: "rect", id, left: 20, top: 20, width: 40, height: 40, fill: "#112233", strokeWidth: 0, zunElementType: "shape", zunName: id, ...more,
});

export const words = (id: string, text: string, more: Partial<ElementRecord> = {}): ElementRecord => ({
  type: "textbox", id, text, left: 20, top: 20, width: 200, fontSize: 20, fontFamily: "Helvetica", fill: "#112233", zunElementType: "text", ...more,
});

const photo = `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="80" height="60">
  <path fill="#e33" d="M0 0H80V60H0Z"/><path fill="#3b3" d="M0 0H40V30H0Z"/><path fill="#33e" d="M40 30H80V60H40Z"/></svg>`)}`;

export const picture = (id: string, more: Partial<ElementRecord> = {}): ElementRecord => ({
  type: "image", id, src: photo, left: 20, top: 20, width: 80, height: 60, strokeWidth: 0, zunElementType: "image", ...more,
});

/** An open design on a real canvas, drawn as the editor's board draws it. */
export async function openDesign(pages: Partial<DesignPage>[], platform: Partial<PlatformBridge> = {}, size = { width: 400, height: 300 }) {
  const element = document.body.appendChild(document.createElement("canvas"));
  element.id = `editor-${++canvases}`;
  const store = new DesignStore();
  const fonts = new FontRegistry();
  const bridge = createCanvasBridge({ store, fonts, platform: platform as PlatformBridge });
  filterAsShown(true);
  const engine = new Engine();
  engine.setConfig({ enableContextMenu: false, isForEditing: true });

  async function draw(): Promise<void> {
    const { width, height } = store.document()!;
    const { elements: objects, background, backgroundImage } = store.page()!;
    const data = { width, height, zoom: store.zoom(), objects, background, backgroundImage } as Parameters<Engine["draw"]>[1];
    await bridge.pageLoading();
    await fonts.register(store.document()!.fontUrls);
    if (engine.canvas) {
      await engine.update(data);
      bridge.pageLoaded();
    } else {
      bridge.attach(await engine.draw(element.id, data), engine);
    }
  }

  store.open(testDesign({ pages, ...size }));
  await draw();
  const canvas = engine.canvas!;
  return {
    store, bridge, engine, canvas, draw,
    object: (id: string): model.FabricObject => canvas.getItem(id)!,
    async close(): Promise<void> {
      bridge.detach();
      await canvas.dispose();
      element.remove();
    },
  };
}

/** A field for the selected text, as the inspector has one. */
export function fieldBeside(bridge: CanvasBridge): HTMLTextAreaElement {
  const field = document.body.appendChild(document.createElement("textarea"));
  field.dataset["onPage"] = "";
  field.value = bridge.selection()!.text!;
  field.addEventListener("input", () => bridge.apply({ text: field.value, caret: field.selectionEnd }, "typed"));
  bridge.typeBeside(field);
  return field;
}

/** How far a colour on the board is from the same page drawn afresh. */
export function falseColour(canvas: model.Canvas): number {
  const pixels = (ctx: CanvasRenderingContext2D) => ctx.getImageData(0, 0, ctx.canvas.width, ctx.canvas.height).data;
  // The frame and its handles are no part of the page.
  Object.assign(canvas, { skipControlsDrawing: true });
  canvas.renderAll();
  const shown = pixels(canvas.getContext());
  const afresh = pixels(canvas.toCanvasElement().getContext("2d")!);
  Object.assign(canvas, { skipControlsDrawing: false });
  return afresh.reduce((most, value, at) => Math.max(most, Math.abs(value - shown[at]!)), 0);
}

/** How far colours differ anywhere, seen from some distance: letters are drawn from bitmaps, which may lie half a pixel elsewhere. */
export function difference(...pictures: HTMLCanvasElement[]): number {
  const [first, second] = pictures.map((picture) => {
    const [small, ctx] = canvasOf(picture.width / 4, picture.height / 4);
    ctx.imageSmoothingQuality = "high";
    ctx.drawImage(picture, 0, 0, small.width, small.height);
    return ctx.getImageData(0, 0, small.width, small.height).data;
  });
  return first!.reduce((most, value, at) => Math.max(most, Math.abs(value - second![at]!)), 0);
}

/** The same numbers for the same seed. */
export function randomFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x9e3779b9) | 0;
    let mixed = Math.imul(state ^ (state >>> 16), 0x21f0aaad);
    mixed = Math.imul(mixed ^ (mixed >>> 15), 0x735a2d97);
    return ((mixed ^ (mixed >>> 15)) >>> 0) / 2 ** 32;
  };
}
