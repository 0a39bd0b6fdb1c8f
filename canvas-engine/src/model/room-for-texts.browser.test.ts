import { expect, it } from "vitest";
import { type ElementRecord, type FabricObject, Group, type Point, Rect, reviveObject, Textbox } from ".";

const look = { strokeWidth: 0, fill: "red" };

/** Turned, mirrored and masked, with a text that takes one line in its own font. */
function storedGroups(): ElementRecord {
  const text = new Textbox("Dana Levi", { ...look, fontSize: 40, width: 500, angle: 10 });
  text.set({ width: text.getLineWidth(0) + 1 });
  const clipPath = new Rect({ ...look, left: -20, top: -20, width: 90, height: 70 });
  const inner = new Group([text, new Rect({ ...look, left: 30, top: -40, width: 50, height: 20 })], { angle: 30, flipX: true, scaleX: 2, clipPath });
  const outer = new Group([new Rect({ ...look, left: -60, width: 30, height: 30 }), inner], { originX: "center", angle: 200, skewX: 15, scaleY: 0.5 });
  return JSON.parse(JSON.stringify(outer.toObject()));
}

const textIn = (record: ElementRecord) => record.objects![1]!.objects![0]!;

/** Where all stand on the page but for groups, whose boxes may change. */
const places = (object: FabricObject): Point[] => [
  ...(object instanceof Group ? object.getObjects().flatMap(places) : [object.getCoords()[0]!]),
  ...(object.clipPath ? [object.clipPath.getRelativeCenterPoint().transform(object.calcTransformMatrix())] : []),
];

const isWithin = (member: FabricObject, { width, height }: Group) =>
  Object.values(member.calcACoords()).every(({ x, y }) => Math.abs(x) < width / 2 + 0.01 && Math.abs(y) < height / 2 + 0.01);

it("groups have room for a text that became larger than it was stored, and nothing in them moves", async () => {
  const record = storedGroups();
  const before = (await reviveObject(record)) as Group;
  // As in a font with wider letters: it goes on below.
  textIn(record).width! *= 0.8;
  const outer = (await reviveObject(record)) as Group;
  const inner = outer.item(1) as Group;
  expect((inner.item(0) as Textbox)._textLines).toHaveLength(2);
  expect([isWithin(inner.item(0), inner), isWithin(inner, outer)]).toEqual([true, true]);
  expect(places(outer)).toMatchObject(places(before).map(({ x, y }) => ({ x: expect.closeTo(x, 6), y: expect.closeTo(y, 6) })));
  // Each undo step makes them anew.
  const stored = outer.toObject();
  expect((await reviveObject(JSON.parse(JSON.stringify(stored)))).toObject()).toEqual(stored);
});

it.each<[string, (record: ElementRecord) => void]>([
  ["other members stand beyond them", (record) => (record.width! /= 2)],
  ["they have room for a text that became larger", (record) => {
    for (const group of [record, record.objects![1]!]) [group.width, group.height] = [2000, 2000];
    textIn(record).width! *= 0.8;
  }],
  ["the size of a text isn't stored", (record) => {
    record.objects![1]!.height = 20;
    delete textIn(record).width;
    delete textIn(record).height;
  }],
])("groups keep their stored boxes where %s", async (_, change) => {
  const record = storedGroups();
  change(record);
  const { width, height, left, top, objects } = (await reviveObject(record)).toObject() as unknown as ElementRecord;
  expect([width, height, left, top]).toEqual([record.width, record.height, record.left, record.top]);
  expect(objects![1]).toMatchObject({ width: record.objects![1]!.width, height: record.objects![1]!.height });
});
