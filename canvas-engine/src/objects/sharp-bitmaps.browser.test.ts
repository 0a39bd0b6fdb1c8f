import { expect, it, onTestFinished, vi } from "vitest";
import { addText, drag, openBoard } from "../canvas/test-board";
import { difference } from "../lib/testing";
import { type Canvas, config, type FabricObject, Group } from "../model";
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

it.each<[string, object, object?]>([
  ["alone", {}],
  ["mirrored and faded", { flipX: true, opacity: 0.5 }],
  ["turned", { angle: 8 }],
  ["with a further outline", { zunStyles: { strokeLayers: [{ color: "#ffcc00", width: 2 }] } }],
  ["in a group", {}, {}],
  ["in a turned group", {}, { angle: 8 }],
])("a small text %s is as sharp as without a bitmap wherever it stands", async (_, settings, around) => {
  const canvas = await openBoard({ zoom: 0.7 });
  const text = addText(canvas, "Saturday at four", { left: 60.45, top: 60.3, fontSize: 14, ...settings });
  const object = around ? group(canvas, text, around) : text;
  picture(canvas);
  object.set({ left: object.left + 10.4, top: object.top + 10.7 });
  const shown = picture(canvas);
  withoutBitmap(object);
  expect(difference(shown, picture(canvas))).toBe(0);
});

it("on a screen with finer pixels, a text that is dragged keeps its bitmap until it is dropped", async () => {
  config.configure({ devicePixelRatio: 1.25 });
  onTestFinished(() => config.configure({ devicePixelRatio: 1 }));
  const canvas = await openBoard({ zoom: 0.7 });
  const text = addText(canvas, "Saturday at four", { left: 60.45, top: 60.3, fontSize: 14 });
  const drawings: (boolean | undefined)[] = [];
  const { _render: render } = text;
  text._render = (ctx) => {
    drawings.push(canvas._currentTransform?.actionPerformed);
    render.call(text, ctx);
  };
  await drag(canvas, { x: 60, y: 50 }, { x: 153, y: 121 });
  await vi.waitFor(() => expect(drawings).toEqual([undefined]));
});
