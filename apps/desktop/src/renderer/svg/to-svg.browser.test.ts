/// <reference types="vite/client" />
import vibes from "@fontsource/great-vibes/files/great-vibes-latin-400-normal.woff2?inline";
import { canvasOf, model } from "@wenucraft/canvas-engine";
import { expect, test } from "vitest";
import { rasterize } from "../raster";
import { difference, drawPage, pixelsIn, pixelsOf } from "./testing";
import { type SvgUse, toSVG } from "./to-svg";

const [photo, paint] = canvasOf(40, 40);
paint.fillStyle = "teal";
paint.fillRect(5, 5, 30, 30);
paint.fillStyle = "orange";
paint.fillRect(5, 5, 15, 15);
const src = photo.toDataURL();

const [largePhoto, largePaint] = canvasOf(400, 400);
largePaint.drawImage(photo, 0, 0, 400, 400);
const large = largePhoto.toDataURL();

const box = { type: "rect", left: 30, top: 40, width: 60, height: 40, strokeWidth: 0, fill: "crimson" };
const brown = { ...box, left: 0, top: 0, width: 200, height: 200, fill: "#806850" };
const image = { type: "image", src, left: 60, top: 50, width: 40, height: 40, scaleX: 2, scaleY: 2, strokeWidth: 0 };
const text = { type: "textbox", text: "Añb", left: 30, top: 50, width: 140, fontSize: 60, fontFamily: "sans-serif", strokeWidth: 0, fill: "navy" };
const outlined = { ...image, angle: 30, opacity: 0.5, left: 90, zunStyles: { strokeChecked: true, strokeValue: 6, strokeColor: "#ff0000" } };
const group = (...objects: object[]) => ({ type: "group", left: 20, top: 20, width: 160, height: 160, angle: 10, opacity: 0.8, objects });
const gradient = { type: "linear", gradientUnits: "pixels", coords: { x1: 0, y1: 0, x2: 60, y2: 0 }, colorStops: [{ offset: 0, color: "gold" }, { offset: 1, color: "navy" }] };
const shadow = { color: "rgba(0,0,0,0.7)", offsetX: 16, offsetY: 8, blur: 4 };
const star = { type: "path", path: [["M", 20, 0], ["L", 25, 15], ["L", 40, 20], ["L", 25, 25], ["L", 20, 40], ["L", 15, 25], ["L", 0, 20], ["L", 15, 15], ["Z"]], left: 60, top: 60, fill: "gold", stroke: "navy", strokeWidth: 16 };
const around = { ...text, type: "textPath", fontSize: 50, text: "WAVY", pathAlign: "center", left: 40, top: 40, path: { type: "path", path: [["M", -60, 40], ["Q", 0, -60, 60, 40]], fill: "", stroke: "" } };
const hidden = { ...shadow, offsetX: 0, offsetY: 0, blur: 0 };
const hiddenLayer = { color: "#000000", x: 0, y: 0, blur: 0 };
const outlinedBehind = { stroke: "gold", strokeWidth: 24, strokeLineJoin: "round", paintFirst: "stroke" };
const filled = { ...text, id: "filled", fill: "orange" };
const inLetters = { ...image, src: largePhoto.toDataURL("image/jpeg"), left: 0, top: 0, width: 400, height: 400, scaleX: 0.5, scaleY: 0.5, clipPath: { ...filled, absolutePositioned: true } };
const halfSeen = { 0: { 1: { fill: "rgba(200,0,0,0.4)" } } };
const inGroup = (object: { left: number; top: number }) => ({ ...object, left: object.left - 100, top: object.top - 100 });

test.each<[string, object[]]>([
  ["even scale with a stroke", [{ ...box, scaleX: 2, scaleY: 2, left: 20, stroke: "navy", strokeWidth: 8, strokeUniform: true }]],
  ["uneven scale with a dashed stroke", [{ ...box, scaleX: 2.4, left: 20, stroke: "navy", strokeWidth: 8, strokeDashArray: [20, 10], strokeUniform: true }]],
  ["picture with a border", [{ ...image, scaleY: 1, stroke: "navy", strokeWidth: 8 }]],
  ["picture with an outline, turned and half transparent", [box, outlined]],
  ["the same in a group", [box, group(inGroup(outlined), inGroup(box))]],
  ["further outlines and shadows", [{ ...text, zunStyles: { strokeLayers: [{ color: "#ff0000", width: 6 }, { color: "#00aa00", width: 14 }], shadowLayers: [{ color: "#000000", x: 12, y: 12, blur: 0 }] } }]],
  ["picture with an outline and a further shadow", [{ ...outlined, zunStyles: { ...outlined.zunStyles, shadowLayers: [{ color: "#0000ff", x: 15, y: 15, blur: 0 }] } }]],
  ["photo that darkens what lies below it and its own shadow", [box, { ...image, src: largePhoto.toDataURL("image/jpeg"), width: 400, height: 400, scaleX: 0.2, scaleY: 0.2, shadow: { color: "#999999", offsetX: 80, offsetY: 40, blur: 20 }, globalCompositeOperation: "multiply" }]],
  ["photo that lights up what lies below it and its own shadow", [brown, { ...image, shadow, globalCompositeOperation: "color-dodge" }]],
  ["the same with an outline", [brown, { ...outlined, opacity: 1, shadow, globalCompositeOperation: "color-dodge" }]],
  ["text that lights up what lies below it and its own shadow", [{ ...brown, fill: "#201008" }, { ...text, fill: "#446622", shadow: { ...shadow, color: "#883300", offsetX: 6, offsetY: 4, blur: 0 }, globalCompositeOperation: "lighter" }]],
  ["photo with two outlines that darkens what lies below it and them", [brown, { ...image, src: largePhoto.toDataURL("image/jpeg"), width: 400, height: 400, scaleX: 0.2, scaleY: 0.2, zunStyles: { ...outlined.zunStyles, strokeLayers: [{ color: "#88cc88", width: 60 }] }, globalCompositeOperation: "multiply" }]],
  ["letters along a line with a wide outline", [{ ...around, ...outlinedBehind }]],
  ["half transparent letters along a line that overlap", [{ ...around, text: "WAVYWAVY", opacity: 0.5, charSpacing: -500 }]],
  ["tight lines with an outline, underlined, on a ground", [{ ...text, ...outlinedBehind, text: "gyp\nÄAd", top: 20, lineHeight: 0.7, underline: true, textBackgroundColor: "pink", opacity: 0.5 }]],
  ["half transparent shape with a shadow just behind it", [{ ...box, opacity: 0.5, shadow: hidden }]],
  ["the same in a group that casts another one", [{ ...group({ ...inGroup(box), opacity: 0.5, shadow: hidden }, { ...inGroup(image), left: 10 }), opacity: 1, shadow }]],
  ["pale text with two further shadows just behind it", [{ ...text, fill: "white", opacity: 0.3, zunStyles: { shadowLayers: [hiddenLayer, hiddenLayer] } }]],
  ["outlined letters, some in colours of their own, some without an outline", [{ ...text, ...outlinedBehind, strokeWidth: 12, text: "gypsy\nÄAdHt", fontSize: 50, top: 20, lineHeight: 0.7, styles: { 0: { 0: { fill: "red" }, 1: { stroke: "teal" }, 2: { stroke: "" }, 3: { strokeWidth: 0 } } } }]],
  ["outlined Arabic words along a line, underlined", [{ ...around, ...outlinedBehind, strokeWidth: 12, text: "عيد سعيد", underline: true }]],
  ["mask of a shape", [{ ...image, clipPath: { type: "circle", radius: 30, left: 70, top: 60, absolutePositioned: true } }]],
  ["mask of a text", [{ ...image, clipPath: { ...text, absolutePositioned: true } }]],
  ["mask of a shape on an arched text", [{ ...text, type: "curvedText", clipPath: { type: "circle", radius: 30, left: 70, top: 60, absolutePositioned: true } }]],
  ["mask that hides its inside", [{ ...image, clipPath: { type: "circle", radius: 30, left: 70, top: 60, absolutePositioned: true, inverted: true } }]],
  ["mask with a hole", [{ ...box, clipPath: { ...box, type: "group", left: -30, top: -20, objects: [{ ...box, left: -30, top: -20 }, { ...box, left: -20, top: -10, width: 25, height: 15, globalCompositeOperation: "destination-out" }] } }]],
  ["mask of a text in a group", [group({ ...inGroup(image), clipPath: { ...text, absolutePositioned: true } })]],
  ["mask of a shape in a mirrored group within a turned one", [group({ ...group({ ...inGroup(image), clipPath: { type: "circle", radius: 30, left: 70, top: 60, absolutePositioned: true } }), left: -80, top: -80, flipX: true, scaleY: 0.8 })]],
  ["blending", [box, { ...image, globalCompositeOperation: "multiply" }, { ...box, left: 80, fill: "#224466", globalCompositeOperation: "lighter" }]],
  ["blending in a group", [box, group(inGroup(image), { ...inGroup(box), left: -40, fill: "#88cc88", globalCompositeOperation: "multiply" })]],
  ["blending in a group that casts a shadow", [{ ...group(inGroup(image), { ...inGroup(box), left: -40, fill: "#88cc88", globalCompositeOperation: "multiply" }), opacity: 1, shadow }]],
  ["blending group with two shadows, which end its blending", [box, { ...group(inGroup(image)), opacity: 1, shadow, zunStyles: { shadowLayers: [{ color: "gold", x: -8, y: 8, blur: 0 }] }, globalCompositeOperation: "multiply" }]],
  ["the same with a hidden member that blends, too, which keeps it", [box, { ...group(inGroup(image), { ...inGroup(box), visible: false, globalCompositeOperation: "multiply" }), opacity: 1, shadow, zunStyles: { shadowLayers: [{ color: "gold", x: -8, y: 8, blur: 0 }] }, globalCompositeOperation: "multiply" }]],
  ["blending in a half transparent group, beside a shadow", [box, group({ ...inGroup(image), shadow }, { ...inGroup(box), left: -40, fill: "#88cc88", globalCompositeOperation: "multiply" })]],
  ["parts that lie on each other in a half transparent group within another one", [{ ...group(inGroup(image), { ...group({ ...inGroup(box), fill: "black" }, { ...inGroup(box), top: -50, fill: "white" }), left: -80, top: -80, opacity: 0.5 }), opacity: 1 }]],
  ["shadow of a stretched group, and of a member", [{ ...group({ ...inGroup(image), shadow: { ...shadow, color: "gold" } }, inGroup(box)), opacity: 1, scaleX: 0.5, shadow: { ...shadow, offsetX: -16 } }]],
  ["shadow", [{ ...box, angle: 20, left: 70, shadow: { color: "rgba(0,0,0,0.6)", offsetX: 12, offsetY: 8, blur: 6 } }]],
  ["shadow seen through a shape", [{ ...box, opacity: 0.4, shadow: { color: "#000000", offsetX: 20, offsetY: 20, blur: 0 } }]],
  ["shadow of a text that darkens both", [box, { ...text, fill: "gold", shadow, globalCompositeOperation: "multiply" }]],
  ["outlines and shadows of a text that darkens them", [box, { ...text, fill: "#88cc88", shadow, globalCompositeOperation: "multiply", zunStyles: { strokeLayers: [{ color: "#ddaaff", width: 6 }], shadowLayers: [{ color: "gold", x: -8, y: 8, blur: 0 }, { color: "pink", x: 0, y: -8, blur: 0 }] } }]],
  ["the same with a gradient", [box, { ...text, fill: gradient, shadow, globalCompositeOperation: "multiply", zunStyles: { strokeLayers: [{ color: "#ddaaff", width: 6 }], shadowLayers: [{ color: "gold", x: -8, y: 8, blur: 0 }] } }]],
  ["two shadows of a text with a half transparent outline", [{ ...text, stroke: "rgba(0,160,0,0.4)", strokeWidth: 12, shadow, zunStyles: { shadowLayers: [{ color: "gold", x: -8, y: 8, blur: 0 }] } }]],
  ["shadow in a turned and mirrored group", [{ ...group({ ...inGroup(box), shadow }), flipX: true, angle: 70, opacity: 1 }]],
  ["shadow of a picture masked by a shape", [{ ...image, shadow, clipPath: { type: "circle", radius: 30, left: 70, top: 60, absolutePositioned: true } }]],
  ["second shadow alone, of a picture masked by a shape", [{ ...image, zunStyles: { shadowLayers: [{ color: "#000000", x: 12, y: 4, blur: 0 }] }, clipPath: { type: "circle", radius: 30, left: 70, top: 60, absolutePositioned: true } }]],
  ["shadow of a line", [{ type: "line", x1: -60, y1: 0, x2: 60, y2: 0, left: 40, top: 80, width: 120, height: 0, stroke: "navy", strokeWidth: 8, shadow }]],
  ["two shadows of a line", [{ type: "line", x1: -60, y1: 0, x2: 60, y2: 0, left: 40, top: 80, width: 120, height: 0, stroke: "navy", strokeWidth: 8, shadow, zunStyles: { shadowLayers: [{ color: "#ff0000", x: 10, y: 50, blur: 0 }] } }]],
  ["shadow of a star's outline", [{ ...star, shadow: { ...shadow, offsetX: 1, offsetY: 1, blur: 0 } }]],
  ["shadow of a picture with a border", [{ ...image, stroke: "navy", strokeWidth: 8, shadow }]],
  ["shadow that keeps its size, of a stretched shape", [{ ...box, left: 20, width: 20, height: 20, scaleX: 6, scaleY: 3, shadow: { ...shadow, nonScaling: true, blur: 12 } }]],
  ["shadow in a half transparent group", [box, { ...group({ ...inGroup(box), fill: "teal", left: -50, shadow }, inGroup(image)), opacity: 0.5 }]],
  ["shadow of a cropped picture", [{ ...image, shadow, cropX: 10, width: 25 }]],
  ["shadow under a half transparent fill", [{ ...box, fill: "rgba(200,0,0,0.5)", shadow: { ...shadow, color: "#000000" } }]],
  ["shadows of letters on a curve", [{ ...text, type: "curvedText", text: "round", fontSize: 30, radius: 60, left: 40, top: 40, shadow: { ...shadow, blur: 0, offsetX: 8 } }]],
  ["outlined letters close together on a curve, with a shadow", [{ ...text, type: "curvedText", text: "round", fill: "gold", stroke: "navy", strokeWidth: 12, paintFirst: "stroke", spacing: 0, radius: 60, shadow: { ...shadow, blur: 0 } }]],
  ["ground, underline and letters of a half transparent text", [box, { ...text, underline: true, opacity: 0.5, textBackgroundColor: "gold" }]],
  ["Hebrew words", [{ ...text, text: "שלום לכולם!", fontSize: 30, left: 10 }]],
  ["a line in Latin letters below a Hebrew one", [{ ...text, text: "חתונה\nDana & דני 2026", fontSize: 20, left: 10, width: 180 }]],
  ["a telephone number below a Hebrew line", [{ ...text, text: "חתונה\n050 12 34", fontSize: 30, left: 10, width: 180 }]],
  ["Hebrew letters in colours, underlined, with room between them", [{ ...text, text: "חג 25!", fontSize: 30, left: 10, charSpacing: 100, underline: true, styles: { 0: { 1: { fill: "red", textBackgroundColor: "gold" }, 3: { fill: "red" } } } }]],
  ["an Arabic word on a curve", [{ ...text, type: "textPath", text: "عيد سعيد", fontSize: 40, left: 40, path: { type: "path", path: [["M", -70, 40], ["Q", 0, -60, 70, 40]], fill: "", stroke: "" } }]],
  ["an adjusted photograph with more pixels than are printed", [{ ...image, src: large, width: 400, height: 400, scaleX: 0.2, scaleY: 0.2, filters: [{ type: "Brightness", brightness: 0.1 }] }]],
  ["lines of a text", [{ ...text, text: "gyp", top: 20, underline: true, linethrough: true, stroke: "red", strokeWidth: 2, opacity: 0.5 }, { ...text, text: "Ajq", top: 110, overline: true, styles: { 0: { 1: { underline: true, fill: "teal" } } } }]],
  ["lines of texts in a gradient, one of them along a path", [{ ...text, top: 10, underline: true, linethrough: true, fill: gradient }, { ...around, top: 90, underline: true, fill: gradient }]],
  ["letter of its own colour in a justified text", [{ ...text, text: "HH HHH H HH", fontSize: 50, width: 180, left: 10, top: 20, textAlign: "justify", styles: { 0: { 3: { fill: "red" } }, 1: { 2: { fill: "gold" } } } }]],
  ["a word's first letter in a justified text with an outline", [{ ...text, ...outlinedBehind, text: "HH HH HH HH HH", fontSize: 40, width: 190, left: 5, textAlign: "justify", styles: { 0: { 3: { fill: "red" } } } }]],
  ["text along a path, underlined, with a smaller letter", [{ ...around, underline: true, styles: { 0: { 1: { fontSize: 30 } } } }]],
  ["photo in letters, in a group that darkens them", [filled, { ...group({ ...inGroup(inLetters), left: -100, top: -100 }), opacity: 1, globalCompositeOperation: "multiply" }]],
  ["photo in letters, one of them half transparent", [{ ...filled, styles: halfSeen }, { ...inLetters, clipPath: { ...inLetters.clipPath, styles: halfSeen } }]],
  ["photo in words that its text has no more", [{ ...filled, text: "Xyz" }, inLetters]],
  ["picture in letters along a path", [{ ...around, id: "around" }, { ...image, left: 30, top: 30, scaleX: 4, scaleY: 4, clipPath: { ...around, id: "around", absolutePositioned: true } }]],
])("%s looks on the SVG as on the page", async (_, objects) => {
  const canvas = await drawPage(objects, { background: "#ffeecc" });
  canvas.renderAll();
  const page = canvas.getContext().getImageData(0, 0, 200, 200);
  for (const use of ["print", "file"] as const) {
    const svg = toSVG({ width: `${200 / 96}in`, height: `${200 / 96}in` }, 0, false, true, use);
    expect(difference(page, await pixelsOf(svg, 200, 200)), use).toBeLessThan(3);
  }
  canvas.renderAll();
  expect(difference(page, canvas.getContext().getImageData(0, 0, 200, 200))).toBe(0);
});

test("a printed text is no part of the pictures that its shadows become, and is there once for whoever copies it", async () => {
  await drawPage([{ ...text, shadow, zunStyles: { shadowLayers: [{ x: 8, y: 8, blur: 2 }, { x: -8, y: 8, blur: 2 }] } }]);
  document.body.innerHTML = toSVG(undefined, 0, false, true, "print");
  expect(document.querySelectorAll('text:not([style*="filter"] text)')).toHaveLength(1);
});

const outline = { stroke: "navy", strokeWidth: 8, strokeUniform: true };

test.each<[string, object[]]>([
  ["round corners, dashed", [{ ...box, ...outline, left: 20, rx: 12, ry: 12, scaleX: 2.2, strokeDashArray: [20, 10] }]],
  ["part of a circle, turned", [{ ...box, ...outline, type: "circle", radius: 30, startAngle: 20, endAngle: 250, scaleX: 0.6, scaleY: 2, angle: 30, left: 90 }]],
  ["a star in a stretched group, its outline behind it", [group({ ...inGroup(star), ...outline, angle: 20, paintFirst: "stroke" })].map((object) => ({ ...object, width: 80, scaleX: 2 }))],
  ["further outlines and a shadow", [{ ...star, left: 40, scaleX: 2.5, strokeWidth: 0, strokeUniform: true, shadow, zunStyles: { strokeLayers: [{ color: "#ff0000", width: 10 }] } }]],
  ["a gradient", [{ ...star, ...outline, left: 40, scaleX: 2.5, stroke: gradient }]],
])("the outline of a stretched shape is as wide as on the page, however large the SVG is shown: %s", async (_, objects) => {
  await drawPage(objects, { background: "#ffeecc" });
  for (const scale of [0.5, 3]) {
    const side = 200 * scale;
    expect(difference(await pixelsIn(rasterize(scale, "png"), side, side), await pixelsOf(toSVG(), side, side)), `${scale}`).toBeLessThan(3);
  }
});

test("colours are written as every program reads them: their opacity apart", async () => {
  const half = "rgba(200,0,0,0.5)";
  await drawPage([{ ...box, fill: { ...gradient, colorStops: [{ offset: 0, color: half }, { offset: 1, color: "gold" }] } }, { ...text, fill: half, underline: true }]);
  expect(toSVG()).not.toContain("rgba(");
});

test("a machine gets a stretched shape as one path, its outline as wide as on the page", async () => {
  await drawPage([{ ...star, ...outline, left: 20, scaleX: 3 }, { ...star, ...outline, left: 20, top: 120, scaleX: 3, fill: "" }], { background: "#ffeecc" });
  const svg = toSVG(undefined, 0, false, true, "cut");
  expect(svg.match(/<path/g)).toHaveLength(2);
  expect(difference(await pixelsIn(rasterize(1, "png"), 200, 200), await pixelsOf(svg, 200, 200))).toBeLessThan(3);
});

test("a shadow's filter stands once, and not within the text: beside a masked picture, Inkscape's next export would never end", async () => {
  await drawPage([{ ...text, shadow }, { ...text, type: "textboxPattern", shadow }]);
  const page = new DOMParser().parseFromString(toSVG(), "image/svg+xml");
  expect([page.querySelectorAll("filter").length, page.querySelector("defs ~ * filter")]).toEqual([2, null]);
});

test.each<[SvgUse, number]>([["cut", 2], ["file", 3]])("an SVG to %s holds nothing that is hidden; one to cut, nothing beside the page either", async (use, shapes) => {
  const unseen = [{ visible: false }, { opacity: 0 }, { left: 300 }].map((look) => ({ ...box, ...look }));
  await drawPage([box, ...unseen, { ...image, visible: false }, group(inGroup(box), { ...inGroup(star), visible: false })], { background: "" });
  expect(toSVG(undefined, 0, false, true, use).match(/<(rect|path|image)/g)).toEqual(Array(shapes).fill("<rect"));
});

test("a machine gets shapes and uploaded drawings without their effects; what has a hole by a mask stays a picture", async () => {
  const drawing = { ...group(inGroup(box), inGroup(star)), zunElementType: "shape" };
  const effects = [{ zunStyles: { strokeChecked: true, strokeValue: 6 } }, { zunStyles: { gradientChecked: true } }, { shadow }];
  const cutOut = { ...image, clipPath: { ...box, absolutePositioned: true, inverted: true } };
  await drawPage([...effects.map((effect) => ({ ...drawing, ...effect })), { ...box, opacity: 0.5, shadow }, cutOut], { background: "" });
  expect(toSVG(undefined, 0, false, true, "cut").match(/<(rect|path|image|clipPath)/g)).toEqual(["<rect", "<path", "<rect", "<path", "<rect", "<path", "<rect", "<image"]);
});

const jpeg = { ...image, src: largePhoto.toDataURL("image/jpeg"), left: 40, top: 60, width: 400, height: 400, scaleX: 0.25, scaleY: 0.25 };
const ownShadow = { shadow: { ...shadow, offsetX: 60, offsetY: 40 } };
const circle = { type: "circle", radius: 180, left: -180, top: -180 };

test.each<[string, object, number?]>([
  ["an outline", { zunStyles: { strokeChecked: true, strokeValue: 64, strokeColor: "#ff0000" } }],
  ["a shadow", ownShadow],
  ["shadows of a circle that it is cut to, adjusted and turned", { ...ownShadow, angle: 10, clipPath: circle, filters: [{ type: "Invert" }], zunStyles: { shadowLayers: [{ color: "#0000ff", x: -50, y: 0, blur: 0 }] } }],
  ["an outline and a shadow, both of which it blends with,", { ...ownShadow, zunStyles: { strokeChecked: true, strokeValue: 64, strokeColor: "#ffeeaa" }, globalCompositeOperation: "overlay" }, 2],
])("an opaque photo with %s is written as a photo, and what surrounds it apart", async (_, look, around = 1) => {
  const canvas = await drawPage([box, { ...jpeg, ...look }]);
  canvas.renderAll();
  const page = canvas.getContext().getImageData(0, 0, 200, 200);
  const svg = toSVG();
  expect(svg.match(/data:image\/\w+/g)).toEqual([...Array(around).fill("data:image/png"), "data:image/jpeg"]);
  expect(difference(page, await pixelsOf(svg, 200, 200))).toBeLessThan(3);
  canvas.renderAll();
  expect(difference(page, canvas.getContext().getImageData(0, 0, 200, 200))).toBe(0);
});

test("an adjusted photo in a small group is written only as large as it is printed", async () => {
  const photo = { ...image, src: large, left: -200, top: -200, width: 400, height: 400, scaleX: 1, scaleY: 1, filters: [{ type: "Brightness", brightness: 0.1 }] };
  await drawPage([{ ...group(photo), width: 400, height: 400, scaleX: 0.1, scaleY: 0.1, angle: 0 }]);
  const widthIn = async (svg: string) => (await model.util.loadImage(svg.match(/data:image[^"]*/)![0])).width;
  expect(await widthIn(toSVG())).toBeLessThan(200);
  // The same page, many inches wide.
  expect(await widthIn(toSVG({ width: "6in", height: "6in" }))).toBe(360);
});

test.each([["as it is", []], ["adjusted", [{ type: "Invert" }]]])("a repeated photo, %s, is written once and stands wherever the page shows it", async (_, filters) => {
  const tile = { ...image, type: "imagePattern", scaleX: 1, scaleY: 1, angle: 20, filters, imagePatternHorizontalSpacing: 20 };
  const canvas = await drawPage([tile, { ...tile, imagePatternHorizontalSpacing: 100, angle: 0 }]);
  canvas.renderAll();
  const svg = toSVG();
  expect(svg.match(/data:image/g)).toHaveLength(1);
  expect(difference(canvas.getContext().getImageData(0, 0, 200, 200), await pixelsOf(svg, 200, 200))).toBeLessThan(3);
});

test("in print, a shape blends with what lies below it and with its own shadows as on the page", async () => {
  const blended = { ...box, shadow, zunStyles: { shadowLayers: [{ color: "#0000ff", x: -8, y: 8 }] }, globalCompositeOperation: "overlay" };
  await drawPage([{ ...box, fill: "tan", left: 0 }, blended], { background: "#ffeecc" });
  expect(difference(await pixelsIn(rasterize(1, "png"), 200, 200), await pixelsOf(toSVG(undefined, 0, false, true, "print"), 200, 200))).toBeLessThan(3);
});

test("printed words stand where they do on the page beside letters that slant", async () => {
  const canvas = await drawPage([{ ...text, text: "A A A A\nV A V A", left: 5, width: 190, fontSize: 50, fontFamily: "Liberation Serif" }]);
  canvas.renderAll();
  expect(difference(canvas.getContext().getImageData(0, 0, 200, 200), await pixelsOf(toSVG(undefined, 0, false, true, "print"), 200, 200))).toBeLessThan(3);
});

test.each<[string, object]>([
  ["of one colour", {}],
  ["one of which was coloured, and has its text's colour again", { 1: { fill: text.fill } }],
  ["one of them underlined", { 1: { underline: true } }],
  ["each coloured by itself", Object.fromEntries([..."The The i"].map((_, letter) => [letter, { fill: "red" }]))],
])("printed words and outlines stand where they do on the page after letters that melt into one, %s", async (_, looks) => {
  document.fonts.add(await new FontFace("Vibes", `url(${vibes})`).load());
  globalThis.fontsLoaded = { Vibes: true };
  const outline = { stroke: "gold", strokeWidth: 6, paintFirst: "stroke" };
  const canvas = await drawPage([{ ...text, ...outline, text: "The The i", styles: { 0: looks }, left: 5, top: 20, width: 195, fontSize: 60, fontFamily: "Vibes" }]);
  canvas.renderAll();
  const svg = toSVG(undefined, 0, false, true, "print").replace("<defs>", `<defs><style>@font-face{font-family:Vibes;src:url(${vibes})}</style>`);
  expect(difference(canvas.getContext().getImageData(0, 0, 200, 200), await pixelsOf(svg, 200, 200))).toBeLessThan(3);
});

test("the page colour covers the bleed, behind everything, or is left out", async () => {
  const canvas = await drawPage([box], { background: "red" });
  const svg = toSVG(undefined, 12);
  expect(svg).toContain('viewBox="-12 -12 224 224"');
  expect(svg).toMatch(/<\/defs>\s*<rect x="-12" y="-12" width="224" height="224" fill="rgb\(255,0,0\)" fill-opacity="1">/);
  expect(toSVG(undefined, 12, false, false)).not.toContain("rgb(255,0,0)");
  expect(canvas.backgroundColor).toBe("red");
  await drawPage([box, { ...text, globalCompositeOperationInDownload: "destination-out" }]);
  expect(() => toSVG(undefined, 0, false, false, "print")).toThrow("cuts into others");
  expect(toSVG(undefined, 0, false, true, "print")).toContain("<text");
  await drawPage([box, { ...text, globalCompositeOperation: "xor" }]);
  expect(() => toSVG(undefined, 0, false, true, "print")).toThrow("cuts into others");
  // A file for other programs has it as an ordinary element, which can be changed there.
  expect(toSVG()).toContain("<text");
});

test.each<[string, unknown, object]>([
  ["markup as the page's colour", '"/><script>', {}],
  ["an address as the page's colour", "url(http://nowhere/a.svg#b)", {}],
  ["markup as a gradient's name", { ...gradient, id: '"/><script>' }, { fill: { ...gradient, id: "'/)<script>" } }],
])("%s does nothing in the SVG, which looks as the page does", async (_, background, more) => {
  const canvas = await drawPage([{ ...box, ...more }], { background: background as string });
  const svg = toSVG();
  expect(svg).not.toMatch(/<script>|nowhere/);
  expect(difference(canvas.getContext().getImageData(0, 0, 200, 200), await pixelsOf(svg, 200, 200))).toBeLessThan(3);
});

test("a text that is repeated is whole around the photo that fills it", async () => {
  const canvas = await drawPage([{ ...filled, type: "textboxPattern" }, inLetters]);
  canvas.renderAll();
  const page = canvas.getContext().getImageData(0, 0, 200, 200);
  expect(difference(page, await pixelsIn(rasterize(1, "png"), 200, 200))).toBe(0);
  expect(difference(page, await pixelsOf(toSVG(), 200, 200))).toBeLessThan(20);
});

test("the text behind a picture in letters is a picture for programs that may lack its font", async () => {
  const id = "letters";
  const masked = { ...image, clipPath: { ...text, id, absolutePositioned: true } };
  const canvas = await drawPage([{ ...text, id }, masked, { ...text, top: 120 }]);
  canvas.renderAll();
  const svg = toSVG();
  expect(svg.match(/<text/g)).toHaveLength(1);
  expect(difference(canvas.getContext().getImageData(0, 0, 200, 200), await pixelsOf(svg, 200, 200))).toBeLessThan(3);
  for (const use of ["print", "cut"] as const) expect(toSVG(undefined, 0, false, true, use).match(/<text/g)).toHaveLength(2);
});

const [white, whitening] = canvasOf(40, 40);
whitening.fillStyle = "white";
whitening.fillRect(0, 0, 40, 40);

test.each([["a photo", "image/jpeg", 1], ["a mirrored drawing", "image/png", -1]])("nothing shows of letters beneath %s that fills them, and all of them beyond it", async (_, kind, way) => {
  const letters = { ...text, id: "letters", text: "OOO", left: 10, width: 180 };
  const held = { ...image, src: white.toDataURL(kind), left: 0, top: 0, flipX: way < 0, scaleX: 2.5, scaleY: 5, clipPath: { ...letters, absolutePositioned: true } };
  await drawPage([letters, held]);
  for (const url of [rasterize(2, "png"), `data:image/svg+xml,${encodeURIComponent(toSVG())}`, `data:image/svg+xml,${encodeURIComponent(toSVG(undefined, 0, false, true, "print"))}`]) {
    const { data } = await pixelsIn(url, 400, 400);
    const darkest = (from: number, to: number) => Math.min(...data.filter((_, at) => at % 4 === 0 && (at / 4) % 400 >= from && (at / 4) % 400 < to));
    expect(darkest(0, 190)).toBeGreaterThan(250);
    expect(darkest(210, 400)).toBeLessThan(20);
  }
});

test("nothing shows along the edges of a shape beneath a photo that ends with it", async () => {
  const shape = { ...box, id: "shape", left: 30.4, top: 40.4, width: 80, height: 80, fill: "black" };
  await drawPage([shape, { ...image, src: white.toDataURL("image/jpeg"), left: 30.4, top: 40.4, clipPath: { ...shape, absolutePositioned: true } }], { background: "#ffffff" });
  for (const url of [rasterize(1, "png"), `data:image/svg+xml,${encodeURIComponent(toSVG())}`]) {
    expect((await pixelsIn(url, 200, 200)).data.every((value) => value > 250)).toBe(true);
  }
});

test("a photo in letters has all its pixels where the letters are", async () => {
  await drawPage([{ ...image, left: 0, top: 0, scaleX: 5, scaleY: 5, clipPath: { ...text, absolutePositioned: true } }]);
  expect(Number(toSVG().match(/<image [^>]*height="(\d+)"/)![1])).toBeLessThan(80);
});

test("letters along a path are turned in a way that image viewers follow, too", async () => {
  await drawPage([around]);
  expect(toSVG()).not.toContain(' rotate="');
});

test("an Arabic word along a path is written as one text, without an empty one or the path itself", async () => {
  await drawPage([{ ...around, text: "عيد" }]);
  expect(toSVG().match(/<(text|path)/g)).toEqual(["<text"]);
});

test.each<[string, object, number, number]>([
  ["lines apart", {}, 1, 1],
  ["tight lines", { lineHeight: 0.6 }, 2, 2],
  ["words that their outlines join", { strokeWidth: 30, lineHeight: 2 }, 1, 2],
])("an outlined text is one text for whoever changes it, unless an outline would cover letters: %s", async (_, look, inFile, inPrint) => {
  await drawPage([{ ...text, ...outlinedBehind, strokeWidth: 4, text: "gap a\nhat", fontSize: 40, top: 10, ...look }]);
  expect([toSVG(), toSVG(undefined, 0, false, true, "print")].map((svg) => svg.match(/<text/g)!.length)).toEqual([inFile, inPrint]);
});

test("other programs get whole lines and the page's proportions", async () => {
  await drawPage([{ ...text, text: "one two\u000b three", width: 190, fontSize: 20 }]);
  const svg = toSVG({ width: "5in", height: "7in" });
  expect(svg).toContain(">one two three</tspan>");
  expect(svg).not.toContain("preserveAspectRatio");
});

test("a sign is as long in other programs as in print, though its canvas has whole pixels", async () => {
  await drawPage([box]);
  expect(toSVG({ width: "200in", height: "199.6in" })).toContain('viewBox="0 0.2 200 199.6"');
});
