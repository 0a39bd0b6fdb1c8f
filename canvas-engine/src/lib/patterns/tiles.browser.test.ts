import { beforeAll, describe, expect, it } from "vitest";
import { FabricImage, type FabricObject, FabricText, Rect, type StaticCanvas } from "../../model";
import { registerHooks } from "../../page/install";
import { difference, pageOf, surfaceWith } from "../testing";
import { ImagePattern } from "./image-pattern";
import { latticeOf, placeOf } from "./lattice";
import { flag } from "./test-flag";

beforeAll(registerHooks);

const WIDTH = 200;
const HEIGHT = 140;

type Settings = ConstructorParameters<typeof ImagePattern>[1];

/** A pattern of flags of 30 by 20 around the middle of the page. */
const patternOf = (settings: Settings) => new ImagePattern(flag(30, 20), { left: 90, top: 60, strokeWidth: 0, ...settings });
const drawn = (...objects: FabricObject[]) => pageOf(WIDTH, HEIGHT, ...objects).getElement();

async function rasterised(page: StaticCanvas) {
  const svg = new Image();
  svg.src = `data:image/svg+xml,${encodeURIComponent(page.toSVG())}`;
  await svg.decode();
  const surface = surfaceWith(page.width, page.height, "transparent");
  surface.getContext("2d")!.drawImage(svg, 0, 0);
  return surface;
}

it.each([
  [1, 1, 340, 290],
  [0, -1, 610, 350],
  [-1, 0, 450, 460],
  [2, 2, 280, 280],
])("the tile in row %i and column %i stands at %i, %i", (rowIndex, colIndex, x, y) => {
  const spacing = { imagePatternHorizontalSpacing: 10, imagePatternVerticalSpacing: 20, imagePatternHorizontalOffset: 50, imagePatternVerticalOffset: 50 };
  const lattice = latticeOf({ x: 500, y: 400 }, 0, { width: 100, height: 50 }, spacing);
  expect(placeOf({ rowIndex, colIndex }, lattice)).toEqual({ x, y });
});

const layouts: Record<string, Settings> = {
  "side by side": {},
  "apart and shifted": { imagePatternHorizontalSpacing: 40, imagePatternVerticalSpacing: 25, imagePatternHorizontalOffset: 50, imagePatternVerticalOffset: 20 },
  "over one another": { imagePatternHorizontalSpacing: -50, imagePatternVerticalSpacing: -30 },
  "turned and scaled": { angle: 30, scaleX: 1.5, imagePatternHorizontalSpacing: 10, imagePatternVerticalSpacing: 10, imagePatternHorizontalOffset: 50 },
};

describe.each(Object.entries(layouts))("tiles that stand %s", (_name, settings) => {
  it("cover the page as if each was a picture of its own", () => {
    const pattern = patternOf(settings);
    const { angle, scaleX } = pattern;
    const lattice = latticeOf(pattern.getCenterPoint(), angle, { width: 30 * scaleX, height: 20 }, pattern);
    const indexes = Array.from({ length: 41 }, (_, i) => i - 20);
    const tiles = indexes.flatMap((rowIndex) =>
      indexes.map((colIndex) => {
        const { x: left, y: top } = placeOf({ rowIndex, colIndex }, lattice);
        return new FabricImage(flag(30, 20), { originX: "center", originY: "center", left, top, angle, scaleX, strokeWidth: 0 });
      }),
    );
    expect(difference(drawn(pattern), drawn(...tiles))).toBe(0);
  });

  it("look the same as SVG", async () => {
    const page = pageOf(WIDTH, HEIGHT, patternOf(settings));
    expect(difference(page.getElement(), await rasterised(page))).toBeLessThan(0.02);
  });
});

const gradient = { gradientChecked: true, gradientStartColor: "#ff0000", gradientEndColor: "#ff0000" };
describe.each<[string, object]>([
  ["tiles", {}],
  ["tiles at their own size", { scaleX: 1, scaleY: 1 }],
  ["tiles with a gradient", { zunStyles: gradient }],
])("%s that touch leave no hairline between them", (_name, settings) => {
  it.each([0, 30, 90])("turned by %i°, also as SVG", async (angle) => {
    const tile = surfaceWith(30, 20, "#ff0000");
    const pattern = new ImagePattern(tile, { left: 90.3, top: 60.7, scaleX: 0.537, scaleY: 0.613, angle, strokeWidth: 0, ...settings });
    const page = pageOf(WIDTH, HEIGHT, pattern);
    expect(difference(page.getElement(), surfaceWith(WIDTH, HEIGHT, "#ff0000"))).toBe(0);
    expect(difference(await rasterised(page), surfaceWith(WIDTH, HEIGHT, "#ff0000"))).toBe(0);
  });
});

it.each([1, 0.5])("no lines cross tiles behind a shape of the page, at an opacity of %d", (opacity) => {
  const mask = new Rect({ left: 100, top: 0, width: 100, height: HEIGHT, strokeWidth: 0, originX: "left", originY: "top", absolutePositioned: true });
  const settings = { left: 90.3, top: 60.7, scaleX: 0.537, scaleY: 0.613, strokeWidth: 0, opacity, clipPath: mask };
  const expected = surfaceWith(WIDTH, HEIGHT, "transparent");
  const ctx = expected.getContext("2d")!;
  ctx.fillStyle = `rgba(255, 0, 0, ${opacity})`;
  ctx.fillRect(100, 0, 100, HEIGHT);
  expect(difference(drawn(new ImagePattern(surfaceWith(30, 20, "#ff0000"), settings)), expected)).toBe(0);
});

it("tiles fill letters that reach out of their text's box whole", () => {
  const look = { left: 80, top: 20, fontSize: 40, fill: "#ff0000", styles: { 0: { 0: { deltaY: 60 } } } };
  const mask = new FabricText("H", { ...look, absolutePositioned: true });
  expect(difference(drawn(new ImagePattern(surfaceWith(30, 20, "#ff0000"), { clipPath: mask })), drawn(new FabricText("H", look)))).toBe(0);
});

it.each<[string, string, Settings]>([
  ["a pattern", "#ff0000", { opacity: 0.5, left: 90.3 }],
  ["a picture", "rgba(255, 0, 0, 0.5)", {}],
])("no lines cross %s that is half transparent, as SVG", async (_name, color, settings) => {
  const pattern = new ImagePattern(surfaceWith(30, 20, color), { left: 90, top: 60, scaleX: 2, scaleY: 2, strokeWidth: 0, ...settings });
  const expected = surfaceWith(WIDTH, HEIGHT, "rgba(255, 0, 0, 0.5)");
  expect(difference(await rasterised(pageOf(WIDTH, HEIGHT, pattern)), expected)).toBe(0);
});

it("a line along a tile's edge, such as mortar between bricks, is whole in SVG files", async () => {
  const brick = surfaceWith(30, 20, "#ff0000");
  const ctx = brick.getContext("2d")!;
  ctx.fillStyle = "#ffffff";
  ctx.fillRect(0, 0, 30, 2);
  const page = pageOf(WIDTH, HEIGHT, new ImagePattern(brick, { left: 90, top: 60, scaleX: 0.5, scaleY: 0.5, strokeWidth: 0 }));
  expect(difference(await rasterised(page), page.getElement())).toBeLessThan(0.01);
});

it("many small tiles show through a shape of the page in SVG files, too", async () => {
  const mask = new Rect({ left: 100, top: 0, width: 300, height: 600, strokeWidth: 0, originX: "left", originY: "top", absolutePositioned: true });
  const page = pageOf(800, 600, new ImagePattern(surfaceWith(4, 4, "#ff0000"), { left: 400, top: 300, strokeWidth: 0, clipPath: mask }));
  expect(difference(await rasterised(page), page.getElement())).toBe(0);
});

describe("more tiles than a page can hold", () => {
  it("look the same as fewer would, also as SVG", async () => {
    const tile = flag(4, 4);
    // 30,000 of them.
    const page = () => pageOf(800, 600, new ImagePattern(tile, { left: 400, top: 300, strokeWidth: 0 }));
    const expected = surfaceWith(800, 600, "transparent");
    const ctx = expected.getContext("2d")!;
    ctx.fillStyle = ctx.createPattern(tile, "repeat")!;
    ctx.fillRect(0, 0, 800, 600);
    expect(difference(page().getElement(), expected)).toBe(0);
    expect(difference(await rasterised(page()), expected)).toBe(0);
  });

  it.each<[string, Settings]>([
    ["a size next to nothing", { scaleX: 0.0001, scaleY: 0.0001 }],
    ["no size", { scaleX: 0 }],
    ["no step from one to the next", { imagePatternHorizontalSpacing: -100 }],
    ["thousands over one another", { imagePatternHorizontalSpacing: -99.9, imagePatternVerticalSpacing: -99.9 }],
    ["a spacing that is no number", { imagePatternVerticalSpacing: NaN }],
    ["a tiny pattern rectangle", { imagePatternRect: new Rect({ width: 0.01, height: 0.01, strokeWidth: 0 }) }],
  ])("keep nobody waiting: %s", (_name, settings) => {
    const pattern = patternOf(settings);
    drawn(pattern);
    expect(pattern.toSVG().length).toBeLessThan(1_000_000);
  });
});
