import { beforeAll, describe, expect, it } from "vitest";
import { type ElementRecord, FabricImage, FabricText, Group, type ImageProps, Rect, reviveObjects, StaticCanvas, Textbox } from "../../model";
import { registerHooks } from "../../page/install";
import { pageOf, surfaceWith } from "../testing";

beforeAll(registerHooks);

const svgOf = (page: StaticCanvas) => new DOMParser().parseFromString(page.toSVG(), "image/svg+xml");

describe("pictures", () => {
  const picture = (settings: Partial<ImageProps>) => svgOf(pageOf(300, 300, new FabricImage(surfaceWith(200, 100, "red"), settings)));

  const placeOf = (element: Element) => ["x", "y", "width", "height"].map((name) => Number(element.getAttribute(name)));

  it("cuts a cropped picture in a way that every program knows", () => {
    const page = picture({ cropX: 120, cropY: 10, width: 50, height: 40 });
    const image = page.querySelector("image")!;
    expect(placeOf(image)).toEqual([-145, -30, 200, 100]);
    const clip = page.querySelector("clipPath")!;
    expect(image.parentElement!.getAttribute("clip-path")).toBe(`url(#${clip.id})`);
    expect(placeOf(clip.firstElementChild!)).toEqual([-25, -20, 50, 40]);
    expect(page.querySelector("svg svg")).toBeNull();
  });

  it("writes a whole picture plainly", () => {
    expect(picture({}).querySelector("clipPath")).toBeNull();
  });

  it.each(["fill", "stroke"] as const)("draws the outline in the picture's order (%s first)", (paintFirst) => {
    const page = picture({ cropX: 5, width: 50, stroke: "blue", strokeWidth: 2, paintFirst });
    const order = [...page.querySelector("svg > g")!.children].map((element) => element.tagName);
    expect(order).toEqual(paintFirst === "fill" ? ["g", "rect"] : ["rect", "g"]);
  });
});

it("places a text that masks a picture, its group's place included", () => {
  const text = new Textbox("a", { left: 10, top: 20, width: 80, backgroundColor: "red" });
  const group = new Group([text, new Rect({ width: 100, height: 100 })], { left: 50, top: 60 });
  const rect = new Rect({ width: 100, height: 100, clipPath: text });
  const clip = svgOf(pageOf(200, 200, rect)).querySelector("clipPath")!;
  const { tx, ty } = { tx: text.getCenterPoint().x, ty: text.getCenterPoint().y };
  expect(group.getObjects()).toContain(text);
  expect([...clip.children].map((element) => element.tagName)).toEqual(["rect", "text"]);
  for (const element of clip.children) expect(element.getAttribute("transform")).toContain(`${tx} ${ty})`);
});

it("names the families of a font stack one by one", () => {
  const text = new FabricText("ab", { styles: { 0: { 0: { fontFamily: "Some Font, Other, sans-serif" }, 1: { fontFamily: "Single" } } } });
  const spans = [...svgOf(pageOf(100, 100, text)).querySelectorAll("tspan")].map((span) => span.getAttribute("style"));
  expect(spans[0]).toContain("font-family: 'Some Font', 'Other', 'sans-serif';");
  expect(spans[1]).toContain("font-family: 'Single';");
});

it("writes a group with its background colour", () => {
  const page = svgOf(pageOf(100, 100, new Group([new Rect({ width: 10, height: 20, strokeWidth: 0 })], { backgroundColor: "red" })));
  expect(page.querySelector("rect")!.getAttribute("style")).toContain("fill: rgb(255,0,0)");
});

it("lets no value of a document add markup", async () => {
  const evil = `"'/><evil a="`;
  const source = surfaceWith(10, 10, "red").toDataURL();
  const common = { id: evil, fill: evil, stroke: evil, opacity: evil, strokeWidth: evil, strokeLineCap: evil, fillRule: evil, globalCompositeOperation: evil, backgroundColor: evil, paintFirst: evil, shadow: { color: evil, blur: 1, offsetX: evil, offsetY: 1 } };
  const gradient = { type: "linear", coords: { x1: evil, y1: 0, x2: 1, y2: 1 }, colorStops: [{ offset: evil, color: evil }], gradientUnits: evil, gradientTransform: [evil, 0, 0, 1, 0, 0] };
  const box = { left: 0, top: 0, width: 10, height: 10 };
  const text = { ...common, text: evil, fontFamily: evil, fontWeight: evil, fontStyle: evil, fontSize: 12, textBackgroundColor: evil, styles: { 0: { 0: { fontFamily: evil, fontSize: evil, deltaY: evil, fill: evil } } } };
  const records: object[] = [
    { type: "rect", ...box, ...common, rx: evil, ry: evil },
    { type: "rect", ...box, fill: gradient, clipPath: { type: "rect", ...common, width: evil } },
    { type: "ellipse", ...common, rx: evil, ry: evil },
    { type: "circle", ...common, radius: evil },
    { type: "line", ...common, x1: evil, x2: 3, y1: evil, y2: 4 },
    { type: "polygon", ...common, points: [{ x: evil, y: 2 }, { x: 3, y: 4 }] },
    { type: "path", ...common, path: [["M", evil, 0], ["L", 10, 10]] },
    { type: "textbox", ...text, width: 100 },
    { type: "textPath", ...text, path: { type: "path", path: [["M", 0, 0], ["L", 100, 10]] } },
    { type: "image", ...common, src: source, cropX: evil, cropY: evil, width: evil, height: evil },
    { type: "image", ...common, src: source, width: 5, height: 5 },
    { type: "group", ...common, objects: [{ type: "rect", ...common }] },
  ];
  for (const record of records) {
    const objects = await reviveObjects([record as ElementRecord]);
    const page = new StaticCanvas(undefined, { width: 100, height: 100, renderOnAddRemove: false });
    page.add(...objects);
    page.backgroundColor = evil;
    const svg = page.toSVG();
    const read = new DOMParser().parseFromString(svg, "image/svg+xml");
    expect(read.querySelector("evil, parsererror"), `${JSON.stringify(record).slice(0, 60)}\n${svg}`).toBeNull();
  }
});
