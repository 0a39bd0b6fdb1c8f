/// <reference types="vite/client" />
import { canvasOf, drawAlone, type ElementRecord, model } from "@wenucraft/canvas-engine";
import { expect, test } from "vitest";
import { rasterize } from "../../raster";
import { difference, drawPage, pixelsIn, pixelsOf } from "../testing";
import { toSVG } from "../to-svg";
import { endingAtCut } from "./ending-at-cut";

const [stripes, paint] = canvasOf(100, 100);
["teal", "crimson", "gold", "navy"].forEach((colour, i) => {
  paint.fillStyle = colour;
  paint.fillRect(25 * i, 0, 25, 100);
});
const photo = { type: "image", src: stripes.toDataURL("image/jpeg"), left: 0, top: 0, width: 100, height: 100, scaleX: 2, scaleY: 2, strokeWidth: 0 };
const rect = { type: "rect", left: 0, top: 0, width: 200, height: 200, strokeWidth: 0, fill: "teal" };
const dot = { type: "circle", radius: 30, left: -20, top: 60, strokeWidth: 0, fill: "orange" };
const shadow = { color: "#000000", blur: 10, offsetX: 8, offsetY: 8 };
const veil = { type: "linear", coords: { x1: 0, y1: 0, x2: 0, y2: 200 }, colorStops: [{ offset: 0, color: "rgba(0,0,0,0.2)" }, { offset: 1, color: "#000000" }] };
const [frame, paintFrame] = canvasOf(100, 100);
paintFrame.strokeStyle = "teal";
paintFrame.lineWidth = 20;
paintFrame.strokeRect(15, 15, 70, 70);

const tinted = { ...photo, zunStyles: { gradientChecked: true, gradientStyle: "linear", gradientStartColor: "#ffd166", gradientEndColor: "#d81b60", gradientOpacity: 0.5 } };
const group = { type: "group", left: 0, top: 0, width: 200, height: 200 };
const member = { ...photo, left: -100, top: -100 };

const BLEED = 20;
const SIDE = 200 + 2 * BLEED;

const vectors = () => pixelsOf(toSVG({ width: `${SIDE / 96}in`, height: `${SIDE / 96}in` }, BLEED, false, true, "print"), SIDE, SIDE);
/** Of a page that can't be printed as vectors. */
const picture = () => pixelsIn(rasterize(1, "png", undefined, false, BLEED), SIDE, SIDE);

function insideCut({ data }: ImageData): ImageData {
  const rows = Array.from({ length: 200 }, (_, y) => [...data.subarray(4 * ((BLEED + y) * SIDE + BLEED), 4 * ((BLEED + y) * SIDE + BLEED + 200))]);
  return new ImageData(new Uint8ClampedArray(rows.flat()), 200, 200);
}

const mostChanged = (a: ImageData, b: ImageData) => a.data.reduce((most, value, at) => Math.max(most, Math.abs(value - b.data[at]!)), 0);
const hasWhite = ({ data }: ImageData) => data.some((_, at) => at % 4 === 0 && data[at]! + data[at + 1]! + data[at + 2]! > 750);

test.each<[string, object[]]>([
  ["a photo", [photo, dot]],
  ["a mirrored photo that hangs over at its sides", [{ ...photo, left: -10, scaleX: 2.2, flipX: true }]],
  ["a photo of which most hangs over at one side", [{ ...photo, scaleX: 5 }]],
  ["a part of a photo, turned by 90°", [{ ...photo, left: 200, angle: 90, cropX: 30, width: 50, scaleX: 4 }]],
  ["a photo that misses an edge by a hair", [{ ...photo, left: 0.1 }]],
  ["a photo that lies askew, and covers all but the corners of the bleed", [{ ...photo, originX: "center", originY: "center", left: 100, top: 100, scaleX: 2.4, scaleY: 2.4, angle: 10 }]],
  ["a circle that covers all but the corners of the bleed", [{ ...dot, radius: 145, left: -45, top: -45 }]],
  ["a faded photo", [{ ...photo, left: -10, scaleX: 2.2, opacity: 0.5 }]],
  ["a faded photo through which its shadow is seen", [{ ...photo, opacity: 0.5, shadow }]],
  ["a faded circle through which its shadow is seen", [{ ...dot, radius: 145, left: -45, top: -45, opacity: 0.5, shadow }]],
  ["a photo that darkens a rectangle and its own shadow", [{ ...rect, fill: "gold" }, { ...photo, globalCompositeOperation: "multiply", shadow }]],
  ["an adjusted photo that darkens a rectangle", [{ ...rect, fill: "gold" }, { ...photo, filters: [{ type: "Brightness", brightness: 0.1 }], globalCompositeOperation: "multiply" }]],
  ["a photo below a dark veil", [photo, { ...rect, fill: veil }]],
  ["a photo in a group", [{ ...group, objects: [member, { ...dot, left: 0, top: 0 }] }]],
  ["a faded photo in a group, through which its shadow is seen", [{ ...group, objects: [{ ...member, opacity: 0.5, shadow }] }]],
  ["a photo in a rectangle that covers the page", [{ ...photo, clipPath: { ...rect, absolutePositioned: true } }]],
  ["a faded photo in a circle that covers the page", [{ ...photo, opacity: 0.5, clipPath: { ...dot, radius: 145, left: -45, top: -45, absolutePositioned: true } }]],
  ["a photo with a gradient", [tinted]],
  ["an adjusted part of a photo with a gradient", [{ ...tinted, cropX: 30, width: 50, scaleX: 4, filters: [{ type: "Brightness", brightness: 0.1 }] }]],
  ["a picture with a gradient", [{ ...tinted, src: stripes.toDataURL() }]],
  ["a photo in a faded group with a shadow", [{ ...group, opacity: 0.5, objects: [member, { ...dot, left: 0, shadow }] }]],
  ["a photo in a masked group", [{ ...group, clipPath: { ...rect, absolutePositioned: true }, objects: [member] }]],
  ["a photo with an outline", [{ ...photo, width: 96, height: 96, stroke: "navy", strokeWidth: 8 }]],
  ["a photo in a vignette", [photo, { ...rect, width: 100, height: 50, scaleX: 2, scaleY: 4, fill: { ...veil, type: "radial", gradientUnits: "percentage", coords: { x1: 0.5, y1: 0.4, r1: 0, x2: 0.5, y2: 0.4, r2: 0.6 } } }]],
  ["a page of two bars", [{ ...rect, height: 100, fill: "gold" }, { ...rect, top: 100, height: 100, fill: { ...veil, coords: { ...veil.coords, y2: 100 } } }]],
  ["a photo above a bar", [{ ...photo, scaleY: 1 }, { ...rect, top: 100, height: 100 }]],
  ["a masked rectangle", [{ ...rect, clipPath: { ...rect, left: -100, top: -100 } }]],
  ["a rectangle from the shapes", [{ type: "path", path: [["M", 0, 0], ["L", 50, 0], ["L", 50, 20], ["L", 0, 20], ["Z"]], left: 0, top: 0, scaleX: 4, scaleY: 10, strokeWidth: 0, fill: "teal" }]],
])("%s goes on in the bleed, and nothing changes inside the cut", async (_, objects) => {
  await drawPage(objects);
  const page = await pixelsIn(rasterize(1, "png"), 200, 200);
  const [written, drawn] = [await vectors(), await picture()];
  expect(mostChanged(insideCut(drawn), page)).toBeLessThan(3);
  expect(difference(insideCut(written), page)).toBeLessThan(3);
  expect(difference(written, drawn)).toBeLessThan(10);
  expect([written, drawn].map(hasWhite)).toEqual([false, false]);
});

const [plain, paintPlain] = canvasOf(100, 100);
paintPlain.fillStyle = "teal";
paintPlain.fillRect(0, 0, 100, 100);
const sheet = { ...photo, src: plain.toDataURL("image/jpeg") };
const drawing = '<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100"><path fill="gold" d="M0 0h100v100H0z"/><path fill="teal" d="M0 0h100v100H0z"/></svg>';
const half = "rgba(0, 80, 80, 0.5)";
const even = { type: "linear", coords: { x1: 0, y1: 0, x2: 0, y2: 200 }, colorStops: [{ offset: 0, color: half }, { offset: 1, color: half }] };
const [wash, paintWash] = canvasOf(100, 100);
paintWash.fillStyle = half;
paintWash.fillRect(0, 0, 100, 100);
paintPlain.clearRect(20, 20, 60, 60);
const border = { ...photo, src: plain.toDataURL() };
const middle = { ...rect, left: 30, top: 30, width: 140, height: 140 };

test.each<[string, object[], ElementRecord?]>([
  ["a photo", [sheet]],
  ["a photo that was placed by hand, and misses two edges by less than a pixel of the screen", [{ ...sheet, left: 0.4, top: 0.3 }]],
  ["a photo that was turned by a hair", [{ ...sheet, left: 0.4, angle: 0.1 }]],
  ["a faded photo", [{ ...sheet, opacity: 0.5 }]],
  ["a photo that darkens a rectangle", [{ ...rect, fill: "gold" }, { ...sheet, globalCompositeOperation: "multiply" }]],
  ["a faded photo that hangs over a rectangle at its sides", [{ ...rect, fill: "gold" }, { ...sheet, left: -5, scaleX: 2.1, opacity: 0.5 }]],
  ["a rectangle that misses two edges by a hair", [{ ...rect, left: 0.4, top: 0.3 }]],
  ["a photo in a faded group", [{ ...group, opacity: 0.5, objects: [{ ...sheet, left: -100, top: -100 }] }]],
  ["a photo below a dark veil", [sheet, { ...rect, fill: "black", opacity: 0.5 }]],
  ["a photo below a veil with a gradient", [sheet, { ...rect, fill: even }]],
  ["a rectangle with room for an outline that it doesn't have", [{ ...rect, stroke: null, strokeWidth: 1 }]],
  ["a drawing with a part on another", [{ ...group, zunElementType: "shape", objects: ["gold", "teal"].map((fill) => ({ ...rect, left: -100, top: -100, fill })) }]],
  ["a frame", [{ ...rect, fill: "gold" }, border, middle]],
  ["a frame that was placed by hand", [{ ...rect, fill: "gold" }, { ...border, left: 0.4, top: -0.3 }, middle]],
  ["a frame that hangs over by a little", [{ ...rect, fill: "gold" }, { ...border, left: -2, top: -2, scaleX: 2.04, scaleY: 2.04 }, middle]],
  ["an outline as a frame", [{ ...rect, fill: "gold" }, { ...rect, width: 160, height: 160, fill: "", stroke: "teal", strokeWidth: 40 }, middle]],
  ["a drawing as a picture", [{ ...photo, src: `data:image/svg+xml,${encodeURIComponent(drawing)}` }]],
  ["a drawing that was placed by hand", [{ ...photo, src: `data:image/svg+xml,${encodeURIComponent(drawing)}`, left: 0.4, top: 0.3 }]],
  ["a background photo", [], sheet],
  ["a faded background photo", [], { ...sheet, opacity: 0.5 }],
  ["a see-through background picture", [], { ...sheet, src: wash.toDataURL() }],
])("no line shows along the cut of %s, also between two pixels", async (_, objects, background) => {
  const canvas = await drawPage(objects);
  if (background) canvas.backgroundImage = (await model.reviveObject(background)) as model.FabricObject;
  const [bleed, side] = [10.25, 441];
  // Here, the page ends between two printed dots.
  const written = await pixelsOf(toSVG({ width: "4.6in", height: "4.6in" }, bleed, false, true, "print"), side, side);
  const drawn = await pixelsIn(rasterize(2, "png", undefined, false, 20), 440, 440);
  for (const { data } of [written, drawn]) expect(data.reduce((most, value, at) => Math.max(most, Math.abs(value - data[at % 4]!)), 0)).toBeLessThan(4);
});

test.each<[string, object[]]>([
  ["a faded photo", [{ ...photo, opacity: 0.8 }]],
  ["a photo with a gradient", [tinted]],
  ["a drawing", [{ ...photo, src: `data:image/svg+xml,${encodeURIComponent(drawing)}` }]],
  ["a photo below a dark veil", [photo, { ...rect, fill: veil }]],
])("around a sheet without bleed, %s goes on as it is, and not as a picture", async (_, objects) => {
  await drawPage(objects);
  const [alone, spilt] = [0, 2].map((margin) => toSVG(undefined, margin, false, true, "print", true));
  const sources = (svg = "") => new Set(svg.match(/data:image[^"]*/g));
  expect(sources(spilt)).toEqual(sources(alone));
  expect(hasWhite(await pixelsOf(spilt!, 204, 204))).toBe(false);
});

test("the bleed of a drawing on a poster has all pixels that are printed, and lies over no more of it than hides the seam", async () => {
  const half = '<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100"><path fill="teal" d="M0 0h100v100H0z"/><path fill="gold" d="M0 0h100L0 100z"/></svg>';
  await drawPage([{ ...photo, src: `data:image/svg+xml,${encodeURIComponent(half)}` }]);
  const [inches, bleed] = [24, 1];
  const svg = toSVG({ width: `${inches}in`, height: `${inches}in` }, bleed, false, true, "print");
  const [, height, source] = [...svg.matchAll(/<image [^>]*height="([\d.]+)"[^>]*href="([^"]*)"/g)].at(-4)!;
  const { width } = await model.util.loadImage(source!);
  expect(width / inches).toBeGreaterThan(295);
  expect(((Number(height) - bleed) * inches * 25.4) / (200 + 2 * bleed)).toBeLessThan(0.4);
});

test("the shadow of a photo that fills the page doesn't fall into the bleed", async () => {
  await drawPage([photo]);
  const plain = await picture();
  await drawPage([{ ...photo, shadow }]);
  for (const shaded of [await vectors(), await picture()]) expect(difference(shaded, plain)).toBeLessThan(3);
});

test.each<[string, object]>([
  ["a frame inside the cut", { ...photo, src: frame.toDataURL() }],
  ["a photo in a circle", { ...photo, clipPath: { type: "circle", radius: 100, left: 0, top: 0, absolutePositioned: true } }],
  ["a frame that was made for the bleed", { ...border, left: -15, top: -15, scaleX: 2.3, scaleY: 2.3 }],
  ["a rectangle that covers the bleed, but for a rounding", { ...rect, left: -BLEED, top: -BLEED, width: SIDE - 1e-9, height: SIDE }],
])("%s stays alone in the bleed", async (_, object) => {
  expect(endingAtCut(await drawPage([object]), BLEED)).toEqual([]);
});

test("a drawing that hangs over the page all around goes on as it is, but for the corners that it lacks", async () => {
  const bars = '<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100"><path fill="gold" d="M0 0h100v100H0z"/><path fill="teal" d="M0 10h100v10H0zm0 20h100v10H0zm0 20h100v10H0zm0 20h100v10H0zm0 20h100v10H0z"/></svg>';
  const canvas = await drawPage([{ ...photo, src: `data:image/svg+xml,${encodeURIComponent(bars)}`, originX: "center", originY: "center", left: 100, top: 100, scaleX: 2.7, scaleY: 2.7, angle: 10 }]);
  const own = drawAlone(canvas.getObjects(), { left: -BLEED, top: -BLEED, width: SIDE, height: SIDE }, 1).getContext("2d")!.getImageData(0, 0, SIDE, SIDE);
  for (const image of [await vectors(), await picture()]) expect(difference(image, own)).toBeLessThan(9);
});

const [framed, paintFramed] = canvasOf(200, 200);
paintFramed.fillStyle = "gold";
paintFramed.fillRect(0, 0, 200, 200);
paintFramed.fillStyle = "teal";
paintFramed.fillRect(2, 2, 196, 196);
const framedDrawing = '<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200"><path fill="gold" d="M0 0h200v200H0z"/><path fill="teal" d="M2 2h196v196H2z"/></svg>';

test.each([
  ["a drawing", `data:image/svg+xml,${encodeURIComponent(framedDrawing)}`],
  ["a photo", framed.toDataURL("image/jpeg", 1)],
])("a thin line along the edge of %s is as wide again in the bleed", async (_, src) => {
  await drawPage([{ ...photo, src, width: 200, height: 200, scaleX: 1, scaleY: 1 }]);
  const isGold = ({ data }: ImageData) => [17, 18, 19, 20, 21, 22].map((x) => data[4 * (120 * SIDE + x)]! > 128);
  for (const image of [await vectors(), await picture()]) expect(isGold(image)).toEqual([false, true, true, true, true, false]);
});

test("a rectangle that covers half of a large poster's bleed goes on in the rest", async () => {
  const canvas = await drawPage([{ ...rect, left: -0.5, top: -0.5, width: 201, height: 201 }]);
  expect(endingAtCut(canvas, 1)).toHaveLength(1);
});

test("a faded background photo stays the photo that it is", async () => {
  const canvas = await drawPage([]);
  canvas.backgroundImage = (await model.reviveObject({ ...photo, opacity: 0.5 })) as model.FabricObject;
  expect(toSVG(undefined, BLEED, false, true, "print")).not.toContain("image/png");
});

test("a photo with a gradient stays a photo", async () => {
  await drawPage([tinted]);
  expect(toSVG()).not.toContain("image/png");
});

test("a background picture that covers the page goes on in the bleed, and only there", async () => {
  const ground = { ...photo, src: frame.toDataURL() };
  const canvas = await drawPage([], { background: "#ffffff" });
  canvas.backgroundImage = (await model.reviveObject(ground)) as model.FabricObject;
  const plain = await pixelsOf(toSVG(), 200, 200);
  const bled = await vectors();
  const at = ({ data, width }: ImageData, x: number, y: number) => [...data.slice(4 * (y * width + x), 4 * (y * width + x) + 3)];
  // Transparent around its edge: the bleed shows the page's colour where the enlarged picture does.
  expect(at(bled, 120, 120)).toEqual(at(plain, 100, 100));
  expect(at(bled, 21, 120)).toEqual(at(plain, 1, 100));
  expect(difference(bled, await picture())).toBeLessThan(3);
  canvas.backgroundImage.set({ scaleX: 1, scaleY: 1 });
  expect(endingAtCut(canvas, BLEED)).toEqual([]);
});

test.each<[string, object]>([
  ["a rectangle", { ...rect, height: 60 }],
  ["a see-through rectangle", { ...rect, height: 60, fill: half }],
  ["a thin rectangle", { ...rect, top: 45, height: 10 }],
  ["a faded photo that was placed by hand", { ...sheet, left: 0.4, top: 0.3, scaleY: 0.6, opacity: 0.5 }],
  ["a rectangle in a group", { ...group, objects: [{ ...rect, left: -100, top: -100, height: 60 }] }],
])("%s from edge to edge goes on in the bleed at its ends, and nothing changes inside the cut", async (_, object) => {
  await drawPage([object]);
  const page = await pixelsOf(toSVG(undefined, 0, false, true, "print")!, 200, 200);
  for (const bled of [await vectors(), await picture()]) {
    const at = (x: number, y: number) => bled.data[4 * (y * SIDE + x)]!;
    const band = at(120, 70);
    expect(band).toBeLessThan(200);
    for (const x of [2, 19, 20, SIDE - 21, SIDE - 20, SIDE - 3]) expect(Math.abs(at(x, 70) - band)).toBeLessThan(4);
    expect([at(2, 85), at(120, 85), at(120, SIDE - 3)]).toEqual([255, 255, 255]);
    expect(difference(insideCut(bled), page)).toBeLessThan(1);
  }
});

test("a portrait without its ground goes on below the foot of the page, and its surroundings stay", async () => {
  const [portrait, paintPortrait] = canvasOf(100, 100);
  paintPortrait.fillStyle = "teal";
  paintPortrait.fillRect(30, 20, 40, 80);
  const cutOut = { ...photo, src: portrait.toDataURL(), left: 50, top: 100, scaleX: 1, scaleY: 1 };
  await drawPage([{ ...rect, fill: "gold" }, cutOut]);
  const page = await pixelsIn(rasterize(1, "png"), 200, 200);
  for (const bled of [await vectors(), await picture()]) {
    const at = (x: number, y: number) => bled.data[4 * (y * SIDE + x)]!;
    expect([SIDE - 21, SIDE - 20, SIDE - 3].map((y) => at(120, y))).toEqual([0, 0, 0]);
    expect([at(80, SIDE - 3), at(120, 3), at(3, 160)]).toEqual([255, 255, 255]);
    expect(difference(insideCut(bled), page)).toBeLessThan(1);
  }
  await drawPage([{ ...rect, fill: "gold" }, { ...cutOut, left: -60 }]);
  expect(difference(insideCut(await vectors()), await pixelsIn(rasterize(1, "png"), 200, 200))).toBeLessThan(1);
});

/** Other pages: VITE_SEED=7 npm test -- svg/bleed */
const seed = Number(import.meta.env["VITE_SEED"] ?? 1);
const PAGES = 100;

// A mirrored copy looks different.
paint.fillRect(0, 0, 60, 40);
const uneven = { ...photo, src: stripes.toDataURL("image/jpeg") };
paint.clearRect(30, 0, 70, 60);
const unevenCutOut = { ...photo, src: stripes.toDataURL() };

test("whatever ends at an edge of the page or hangs over it, bleed changes nothing inside the cut", async () => {
  let state = seed;
  const upTo = (most: number) => Math.floor(((state = (state * 48271) % 0x7fffffff) / 0x7fffffff) * (most + 1));
  const any = <T>(list: T[]): T => list[upTo(list.length - 1)]!;
  const place = () => {
    const length = any([200, 20 + upTo(100), 20 + upTo(300)]);
    return { length, start: any([0, 200 - length, -upTo(length), 200 - upTo(length)]) };
  };
  const looks = [uneven, uneven, unevenCutOut, { ...rect, width: 100, height: 100 }, { ...dot, radius: 50 }];
  const element = () => {
    const [across, down] = [place(), place()];
    return { ...any<object>(looks), left: across.start, top: down.start, scaleX: across.length / 100, scaleY: down.length / 100, opacity: any([1, 1, 0.6]) };
  };
  const pair = () => ({ ...group, objects: [element(), element()].map((member) => ({ ...member, left: member.left - 100, top: member.top - 100 })) });
  for (let page = 1; page <= PAGES; page += 1) {
    const objects = Array.from({ length: 1 + upTo(2) }, () => any<() => object>([element, element, element, pair])());
    await drawPage(objects);
    const alone = await pixelsOf(toSVG(undefined, 0, false, true, "print"), 200, 200);
    const changed = [await vectors(), await picture()].map((bled) => difference(insideCut(bled), alone));
    expect(Math.max(...changed), `seed ${seed}, page ${page}: ${JSON.stringify(objects, (key, value) => (key === "src" ? undefined : value))}`).toBeLessThan(1);
  }
});
