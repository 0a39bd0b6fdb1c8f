import { beforeEach, describe, expect, it } from "vitest";
import { openBoard } from "../canvas/test-board";
import { ActiveSelection, Rect, type Canvas } from "../model";
import { AlignToPageCommand, type AlignType } from "./align-to-page-command";
import { OrderCommand, type OrderType } from "./order-command";
import { RotateCommand } from "../other-hosts/rotate-command";

let canvas: Canvas;

beforeEach(async () => {
  canvas = await openBoard({ width: 600, height: 400 });
});

describe("restacking", () => {
  const cases: [OrderType, string, string][] = [
    ["bring_to_front", "b", "acdb"],
    ["bring_forward", "b", "acbd"],
    ["bring_forward", "d", "abcd"],
    ["bring_backward", "b", "bacd"],
    ["send_to_back", "a", "abcd"],
    ["bring_to_front", "ac", "bdac"],
    ["send_to_back", "bd", "bdac"],
    ["bring_forward", "ab", "cabd"],
    ["bring_forward", "bd", "acbd"],
    ["bring_backward", "cd", "acdb"],
  ];
  it.each(cases)("%s of %s gives %s", (type, selected, order) => {
    for (const id of "abcd") {
      const object = new Rect({ width: 10, height: 10 });
      object.id = id;
      canvas.add(object);
    }
    const objects = [...selected].map((id) => canvas.getItem(id)!);
    canvas.setActiveObject(objects.length > 1 ? new ActiveSelection(objects, { canvas }) : objects[0]!);
    new OrderCommand(canvas, type).execute();
    expect(canvas.getObjects().map(({ id }) => id).join("")).toBe(order);
  });
});

describe("aligning to the page", () => {
  const cases: [AlignType, { left?: number; top?: number; right?: number; bottom?: number; x?: number; y?: number }][] = [
    ["left", { left: 0 }],
    ["right", { right: 600 }],
    ["top", { top: 0 }],
    ["bottom", { bottom: 400 }],
    ["horizontal_center", { x: 300 }],
    ["vertical_center", { y: 200 }],
    ["center_both", { x: 300, y: 200 }],
  ];
  it.each(cases)("%s moves the outermost corner of a turned object", (type, expected) => {
    const object = new Rect({ left: 150, top: 90, width: 80, height: 40, angle: 45, strokeWidth: 0 });
    canvas.add(object);
    canvas.setActiveObject(object);
    new AlignToPageCommand(canvas, type).execute();
    const { left, top, width, height } = object.getBoundingRect();
    const place = { left, top, right: left + width, bottom: top + height, x: left + width / 2, y: top + height / 2 };
    for (const [name, value] of Object.entries(expected)) expect(place[name as keyof typeof place]).toBeCloseTo(value);
  });
});

it("turning to an angle twice leaves it there, and the centre in place", () => {
  const object = new Rect({ left: 150, top: 90, width: 80, height: 40 });
  canvas.add(object);
  canvas.setActiveObject(object);
  const center = object.getCenterPoint();
  new RotateCommand(canvas, 90).execute();
  new RotateCommand(canvas, 90).execute();
  expect(object.angle).toBe(90);
  expect(object.getCenterPoint().distanceFrom(center)).toBeCloseTo(0);
});
