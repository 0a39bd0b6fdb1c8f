import { expect, it, vi } from "vitest";
import type { PageContent } from "../loading/canvas-helper";
import { type ElementRecord, Placeholder } from "../model";
import { Canvas } from "./canvas";

const photo = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><rect width="40" height="20" fill="red"/></svg>')}`;
const clip = new URL("../loading/fixtures/red-then-green.mp4", import.meta.url).href;

const element = (type: string, more: object = {}): ElementRecord => ({
  ...{ type, id: type, left: 30, top: 20, width: 40, height: 20, fill: "#336699", strokeWidth: 0, angle: 15 },
  ...{ zunName: "Beach", zunStyles: { type: "circle", strokeLayers: [{ width: 3 }] }, zunCalendarDate: { any: [1] } },
  ...more,
});
const text = (type: string, more: object = {}) => element(type, { text: "Dear\nfriends", fontSize: 12, width: 90, zunElementType: "text", styles: { 0: { 1: { fill: "red" } } }, ...more });
const picture = (type: string, more: object = {}) => element(type, { src: photo, filters: [], zunElementType: "image", ...more });
const path = element("path", { path: [["M", 0, 0], ["L", 40, 20]] });

const drawn = [
  element("rect", { clipPath: element("ellipse", { rx: 9, ry: 9, absolutePositioned: true }) }),
  element("line", { x1: -20, y1: -10, x2: 20, y2: 10 }),
  path,
  text("textbox"),
  text("curvedText", { radius: 70, spacing: 12 }),
  text("textPath", { path, text: "Dear friends" }),
  text("textboxPattern", { imagePatternHorizontalSpacing: 5 }),
  picture("image", { filters: [{ type: "Brightness", brightness: 0.2 }] }),
  picture("imagePattern", { imagePatternVerticalOffset: 50 }),
  picture("image", { src: "", zunMineType: "video/mp4", videoSrc: clip, zunCurrentTime: 1 }),
  picture("image", { zunMineType: "image/gif", spriteSrc: photo }),
  element("group", { objects: [picture("image", { left: -20, top: -10 }), text("curvedText")] }),
];
const lost = [picture("image", { src: "/gone.png" }), element("hologram", { depth: 3 }), text("textboxPattern", { fill: { type: "pattern", source: "/gone.png" } })];

const plain = (value: unknown) => JSON.parse(JSON.stringify(value)) as PageContent;
/** Texts are measured anew when they are loaded. */
const unmeasured = (value: unknown) => JSON.parse(JSON.stringify(value, (key, field) => (key === "width" || key === "height" ? undefined : field))) as object;

it("a page with every kind of element, and some that can't be read, is written as it was, however often", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  document.body.innerHTML = '<canvas id="board"></canvas>';
  const engine = new Canvas();
  const page = { objects: [...drawn, ...lost].reverse(), background: "#ffeedd", backgroundImage: picture("image", { src: "/gone.png" }) };
  const canvas = await engine.draw("board", { width: 300, height: 200, zoom: 1, ...structuredClone(page) });
  const unread = canvas.getObjects().filter((object) => object instanceof Placeholder);
  expect(unread.map(({ id }) => id)).toEqual(["hologram", "image"]);

  const written = plain(canvas);
  expect(unmeasured(written)).toMatchObject(unmeasured(page));
  await engine.reloadCanvas(written);
  expect(plain(canvas)).toEqual(written);
});
