/// <reference types="vite/client" />
import vibes from "@fontsource/great-vibes/files/great-vibes-latin-400-normal.woff?url";
import { afterAll, beforeAll, describe, expect, it, vi } from "vitest";
import { addText, drag, openBoard } from "../canvas/test-board";
import { TextboxPattern } from "../lib/patterns/textbox-pattern";
import { colorAt, difference } from "../lib/testing";
import { type Canvas, type ElementRecord, type FabricObject, Group, type Textbox } from "../model";
import { canvasOf } from "../util/surface";

const group = (canvas: Canvas, text: FabricObject, settings: object = {}) => {
  canvas.remove(text);
  const made = new Group([text]);
  made.set(settings);
  canvas.add(made);
  return made;
};

function picture(canvas: Canvas): HTMLCanvasElement {
  canvas.renderAll();
  const { width, height } = canvas.getElement();
  const [copy, ctx] = canvasOf(width, height);
  ctx.drawImage(canvas.getElement(), 0, 0);
  return copy;
}

const withoutBitmap = (object: FabricObject): void => {
  object.set({ objectCaching: false });
  if (object instanceof Group) object.getObjects().forEach(withoutBitmap);
};

/** A small text that has moved by parts of a pixel, as it is shown and as it would be without a bitmap. */
async function shownAndPlain(settings: object, around?: object): Promise<[HTMLCanvasElement, HTMLCanvasElement]> {
  const canvas = await openBoard({ zoom: 0.7 });
  const text = addText(canvas, "Saturday at four", { left: 60.45, top: 60.3, fontSize: 14, ...settings });
  const object = around ? group(canvas, text, around) : text;
  picture(canvas);
  object.set({ left: object.left + 10.4, top: object.top + 10.7 });
  const shown = picture(canvas);
  withoutBitmap(object);
  return [shown, picture(canvas)];
}

it.each<[string, object, object?]>([
  ["alone", {}],
  ["mirrored and faded", { flipX: true, opacity: 0.5 }],
  ["with a further outline", { zunStyles: { strokeLayers: [{ color: "#ffcc00", width: 2 }] } }],
  ["in a group", {}, {}],
  ["in a box that is wider than a bitmap may be", { width: 9000 }],
  ["in a group that is wider than a bitmap may be", { width: 9000 }, {}],
])("a small text %s is as sharp as without a bitmap wherever it stands", async (_, settings, around) => {
  expect(difference(...(await shownAndPlain(settings, around)))).toBe(0);
});

it.each<[string, (text: Textbox, canvas: Canvas) => FabricObject]>([
  ["in a tight box", (text) => text],
  ["with an outline", (text) => text.set({ stroke: "#ff0000", strokeWidth: 12 })],
  ["of a letter that is larger than the others", (text) => text.set({ fontSize: 50, styles: { 0: { 0: { fontSize: 150 } } } })],
  ["in a group", (text, canvas) => group(canvas, text)],
  ["on an arch", (text, canvas) => text.toCurvedText(canvas, { radius: 300, spacing: 0 })],
  ["on a wave", (text, canvas) => text.toTextPath(canvas, { type: "wave", widthOfTextPath: 20, heightOfTextPath: 100 })],
])("a long swash is whole %s", async (_, make) => {
  const face = document.head.appendChild(document.createElement("style"));
  face.textContent = `@font-face { font-family: Swashes; src: url(${vibes}); size-adjust: 200% }`;
  await document.fonts.load("100px Swashes");
  const canvas = await openBoard({ width: 1000, height: 800 });
  const object = make(addText(canvas, "T", { left: 400, top: 300, width: 20, fontSize: 150, fontFamily: "Swashes" }), canvas);
  canvas.discardActiveObject();
  const shown = picture(canvas);
  withoutBitmap(object);
  expect(difference(shown, picture(canvas))).toBe(0);
});

it("a text's bitmap has room for its outline once, as letters shift with its size", async () => {
  const text = addText(await openBoard(), "Saturday at four", { stroke: "#000000", strokeWidth: 0 });
  const widths = [0, 10].map((strokeWidth) => text.set({ strokeWidth })._getCacheCanvasDimensions().width);
  expect(widths[1]! - widths[0]!).toBe(10);
});

it.each<[string, object, object?]>([
  ["turned text", { angle: 8 }],
  ["text in a turned group", {}, { angle: 8 }],
])("a small %s is nearly as sharp", async (_, settings, around) => {
  const [shown, plain] = (await shownAndPlain(settings, around)).map(contrast);
  expect(shown! / plain!).toBeGreaterThan(0.9);
});

it("a picture of a small text alone is as sharp, though the text has a bitmap for the page", async () => {
  const canvas = await openBoard();
  const text = addText(canvas, "Saturday at four", { left: 60.45, top: 60.3, fontSize: 14 });
  const shown = text.toCanvasElement();
  withoutBitmap(text);
  expect(difference(shown, text.toCanvasElement())).toBe(0);
});

describe("a group with a text and", () => {
  const box = { type: "rect", left: -150, top: -100, width: 300, height: 200, fill: "#000000", strokeWidth: 0 };
  const shown = async (member: ElementRecord, { zoom = 1, angle = 0 }) => {
    const text = { type: "textbox", left: -150, top: -100, width: 300, text: "Tea" };
    return picture(await openBoard({ zoom, objects: [{ type: "group", left: 150, top: 100, width: 300, height: 200, angle, objects: [text, member] }] }));
  };

  it("a glow glows as far once it is turned, and from near", async () => {
    const glow = async (view: { zoom?: number; angle?: number }) => {
      const surface = await shown({ ...box, shadow: { color: "#000000", blur: 40 } }, view);
      const { data } = surface.getContext("2d")!.getImageData(0, 0, surface.width, surface.height);
      return data.filter((value, index) => index % 4 === 3 && value > 12).length / (view.zoom ?? 1) ** 2 - 300 * 200;
    };
    const usual = await glow({});
    for (const view of [{ angle: 1 }, { zoom: 6 }]) expect(Math.abs((await glow(view)) / usual - 1)).toBeLessThan(0.1);
  });

  it.each<[string, ElementRecord]>([
    ["a faded group whose parts lie on each other", { ...box, type: "group", opacity: 0.5, objects: [box, box] }],
    ["a faded shape with an outline", { ...box, opacity: 0.5, stroke: "#000000", strokeWidth: 20 }],
  ])("%s looks the same from near", async (_, member) => {
    const shades = async (zoom: number) => {
      const surface = await shown(member, { zoom });
      return [155, 165, 300].map((x) => colorAt(surface, x * zoom, 150 * zoom)[3]);
    };
    expect(await shades(6)).toEqual(await shades(1));
  });
});

function contrast(surface: HTMLCanvasElement): number {
  const { data } = surface.getContext("2d")!.getImageData(0, 0, surface.width, surface.height);
  let sum = 0;
  for (let alpha = 7; alpha < data.length; alpha += 4) sum += (data[alpha]! - data[alpha - 4]!) ** 2;
  return Math.sqrt(sum);
}

/** Counts how often the words themselves are drawn. */
function countDrawings(text: Textbox): () => number {
  const { _render: render } = text;
  let count = 0;
  text._render = (ctx) => {
    count += 1;
    render.call(text, ctx);
  };
  return () => count;
}

describe("on a screen with finer pixels, a text keeps its bitmap", () => {
  beforeAll(() => void vi.stubGlobal("devicePixelRatio", 1.25));
  afterAll(() => void vi.unstubAllGlobals());

  it("while it is dragged, until it is dropped", async () => {
    const canvas = await openBoard({ zoom: 0.7 });
    const drawings = countDrawings(addText(canvas, "Saturday at four", { left: 60.45, top: 60.3, fontSize: 14 }));
    const meanwhile: number[] = [];
    canvas.on("object:moving", () => {
      canvas.renderAll();
      meanwhile.push(drawings());
    });
    await drag(canvas, { x: 60, y: 50 }, { x: 153, y: 121 });
    await vi.waitFor(() => expect(drawings()).toBe(1));
    expect(new Set(meanwhile)).toEqual(new Set([0]));
  });

  it("while the pointer looks for it", async () => {
    const canvas = await openBoard({ zoom: 0.7 });
    const text = addText(canvas, "Saturday at four", { zunStyles: { strokeLayers: [{ color: "#ffcc00", width: 2 }] } });
    const drawings = countDrawings(text);
    for (const x of [40, 41, 42, 43]) canvas.isTargetTransparent(text, x, 20);
    expect(drawings()).toBe(0);
  });

  it("for all of its repetitions", async () => {
    const canvas = await openBoard({ zoom: 0.7 });
    const text = new TextboxPattern("Tea", { width: 40, fontSize: 14, strokeWidth: 0 });
    canvas.add(text);
    canvas.renderAll();
    const drawings = countDrawings(text);
    text.set({ fill: "#cc6600" });
    for (let frame = 0; frame < 3; frame += 1) canvas.renderAll();
    expect(drawings()).toBe(1);
  });
});
