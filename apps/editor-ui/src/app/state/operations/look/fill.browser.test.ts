import type { ElementRecord } from "@wenucraft/design-format";
import { expect, test } from "vitest";
import { openDesign, shape, words } from "../../testing";

const group = (id: string, ...objects: ElementRecord[]): ElementRecord => ({ type: "group", id, left: 20, top: 20, width: 200, height: 200, objects });

test("a group takes a colour as a whole: lines, single letters and the groups in it, too", async () => {
  const parts = [
    shape("a", { fill: "#000000" }),
    group("inner", shape("b", { fill: "#cc0000" })),
    { type: "line", id: "line", x1: 0, y1: 90, x2: 50, y2: 90, stroke: "#0000cc", strokeWidth: 2 },
    words("text", "Tea", { styles: { 0: { 0: { fill: "#ff0088" } } } }),
  ];
  const { bridge, close } = await openDesign([{ elements: [group("g", ...parts)] }]);
  bridge.selectAll();
  expect(bridge.selection()).toMatchObject({ fill: "#000000", mixed: ["fill"] });
  bridge.apply({ fill: "#000000" });
  const [{ objects }] = bridge.serialisePage()!.elements as [{ objects: ElementRecord[] }];
  expect(objects).toMatchObject([{ fill: "#000000" }, { objects: [{ fill: "#000000" }] }, { stroke: "#000000" }, { fill: "#000000", styles: [] }]);
  await close();
});

const path = (id: string, d: string) => ({ type: "path", id, path: d, fill: "#ffffff" });
const oval = "M 0 100 A 100 100 0 0 1 200 100 A 100 100 0 0 1 0 100 Z";
const hole = "M 10 100 A 90 90 0 0 0 190 100 A 90 90 0 0 0 10 100 Z";

test.each<[string, ElementRecord[], string[]]>([
  ["in a bubble without vanishing in it", [path("bubble", oval)], ["#ffffff"]],
  ["together with a ring around them", [path("ring", `${oval} ${hole}`)], ["#cc0000"]],
  ["together with other words around them", [words("names", "Ania\nOmar\nLena", { left: 0, top: 0, fontSize: 60 })], ["#cc0000"]],
  ["together with the star beside their label", [shape("star", { left: 300 }), path("label", oval)], ["#cc0000", "#ffffff"]],
  ["together with the star that other words run around", [shape("star", { left: 300, top: 100 }), words("ring", "Coffee, tea, cakes and wine", { type: "curvedText", originX: "center", originY: "center", left: 320, top: 120, radius: 50 })], ["#cc0000", "#cc0000"]],
])("grouped words take another colour %s", async (_how, around, colours) => {
  const { bridge, close } = await openDesign([{ elements: [...around, words("text", "Tea", { left: 0, top: 90 })] }]);
  bridge.selectAll();
  bridge.group();
  bridge.apply({ fill: "#cc0000" });
  const [{ objects }] = bridge.serialisePage()!.elements as [{ objects: ElementRecord[] }];
  expect(objects.map(({ fill }) => fill)).toEqual([...colours, "#cc0000"]);
  await close();
});

const gradient = { type: "linear", gradientUnits: "pixels", coords: { x1: 0, y1: 0, x2: 40, y2: 0 }, colorStops: [{ offset: 0, color: "#cc0000" }, { offset: 1, color: "#0000cc" }] };

// The one colour that a field shows can't be chosen there.
test.each([
  ["a group of gradients", [group("g", shape("a", { fill: gradient }), words("text", "Tea", { fill: gradient }))]],
  ["a black shape and an outline", [shape("a", { fill: "#000000" }), shape("b", { fill: "none" })]],
])("%s can be made black", async (_what, elements) => {
  const { bridge, close } = await openDesign([{ elements }]);
  bridge.selectAll();
  expect(bridge.selection()!.mixed).toEqual(["fill"]);
  await close();
});
