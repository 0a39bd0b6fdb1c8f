import { beforeAll, describe, expect, it, vi } from "vitest";
import { cdp } from "vitest/browser";
import { FabricImage, Pattern, reviveObject } from "../../model";
import { registerHooks } from "../../page/install";
import { colorAt, pageOf } from "../testing";
import { sizeSvg } from "./size-svg";
import { svgText } from "./svg-text";

beforeAll(registerHooks);

const svg = (attributes: string) => `<svg xmlns="http://www.w3.org/2000/svg" ${attributes}><rect width="200" height="100" fill="#ff0000"/></svg>`;
const address = (attributes: string) => `data:image/svg+xml,${encodeURIComponent(svg(attributes))}`;
const view = `viewBox="0 0 200 100"`;

describe("the size of an SVG", () => {
  it.each<[string, number[] | null, boolean?]>([
    [`width="100" height="50"`, [100, 50], false],
    [`width=" 100px " height='50PX' ${view}`, [100, 50], false],
    [`width="10mm" height="5mm" ${view}`, null],
    [`width="100%" ${view}`, [200, 100], true],
    [`width="400" ${view}`, [400, 200], true],
    [`HEIGHT="50" width="auto" ${view}`, [100, 50], true],
    [`width="1e2" ${view}`, [200, 100], true],
    [`viewBox="0,0 , 30 20"`, [30, 20], true],
    [`viewBox="0 0 0 20"`, null],
    [`stroke-width="7"`, null],
  ])("%s", (attributes, size, changed) => {
    const sized = sizeSvg(svg(attributes));
    expect(sized && [sized.width, sized.height]).toEqual(size);
    if (sized) expect(sized.changed).toBe(changed);
  });

  it("writes the size into the root element only, and keeps the rest", () => {
    expect(sizeSvg(`<?xml version="1.0"?><SVG stroke-width="2" width="100%" ${view}><svg width="1"/></SVG>`)?.text).toBe(
      `<?xml version="1.0"?><svg width="200" height="100" stroke-width="2" ${view}><svg width="1"/></SVG>`,
    );
  });
});

describe("pictures", () => {
  it("load at the size of the view box and keep their own address", async () => {
    const src = address(view);
    const picture = (await reviveObject({ type: "image", src })) as FabricImage;
    expect([picture.width, picture.height]).toEqual([200, 100]);
    expect(picture.toObject().src).toBe(src);
    expect(picture._toSVG().join("")).not.toContain("blob:");
    expect((await FabricImage.fromURL(src)).width).toBe(200);
  });

  it("keep their colours for paper where the computer is set to dark", async () => {
    const setTo = (value: string) => (cdp() as { send(method: string, options: object): Promise<unknown> }).send("Emulation.setEmulatedMedia", { features: [{ name: "prefers-color-scheme", value }] });
    await setTo("dark");
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10" style="color-scheme: light dark"><style>@media (prefers-color-scheme: dark) { .night { fill: blue } }</style>
      <path d="M0 0h10v10H0z" style="fill: light-dark(red, blue)"/><path class="night" fill="red" d="M10 0h10v10H10z"/></svg>`;
    const src = `data:image/svg+xml,${encodeURIComponent(drawing)}`;
    const page = pageOf(20, 10, await reviveObject({ type: "image", src, originX: "left", originY: "top", width: 20, height: 10 }));
    await setTo("light");
    expect([5, 15].map((x) => colorAt(page, x, 5))).toEqual([[255, 0, 0, 255], [255, 0, 0, 255]]);
  });

  it("are drawn as large as they were stored", async () => {
    const stored = { type: "image", src: address(view), left: 10, top: 10, width: 100, height: 50, scaleX: 2 };
    const picture = (await reviveObject(stored)) as FabricImage;
    expect([picture.width, picture.height, picture.scaleX, picture.scaleY]).toEqual([200, 100, 1, 0.5]);
    const page = pageOf(300, 100, picture);
    expect([205, 215].map((x) => colorAt(page, x, 55)[3])).toEqual([255, 0]);
    const cropped = (await reviveObject({ ...stored, cropX: 10 })) as FabricImage;
    expect(cropped.width).toBe(100);
  });

  it("that always had a size stay cropped, and dark ones dark", async () => {
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10" style="color-scheme: dark"><style>@media (prefers-color-scheme: dark) {}</style><path d="M0 0h20v10H0z" style="fill: light-dark(red, blue)"/></svg>`;
    const src = `data:image/svg+xml,${encodeURIComponent(drawing)}`;
    const picture = (await reviveObject({ type: "image", src, originX: "left", originY: "top", width: 5, height: 10 })) as FabricImage;
    expect([picture.width, picture.scaleX]).toEqual([5, 1]);
    expect(colorAt(pageOf(20, 10, picture), 2, 5)).toEqual([0, 0, 255, 255]);
  });

  it("that fill another element keep their address too", async () => {
    const source = address(view);
    const rect = await reviveObject({ type: "rect", fill: { type: "pattern", source, repeat: "repeat" } });
    expect((rect.fill as Pattern).toObject()["source"]).toBe(source);
  });
});

describe("reading a file", () => {
  it("happens once, also when it fails", async () => {
    const fetch = vi.spyOn(globalThis, "fetch").mockResolvedValue(new Response("", { status: 404 }));
    try {
      expect(await Promise.all([svgText("/missing.svg"), svgText("/missing.svg")])).toEqual([null, null]);
      expect(await svgText("/missing.svg")).toBeNull();
      expect(fetch).toHaveBeenCalledTimes(1);
    } finally {
      fetch.mockRestore();
    }
  });

  it("understands both forms of data addresses", async () => {
    const text = `<svg>ü</svg>`;
    const base64 = btoa(String.fromCharCode(...new TextEncoder().encode(text)));
    expect(await svgText(`data:image/svg+xml;BASE64,${base64}`)).toBe(text);
    expect(await svgText(`data:image/svg+xml;utf8,${encodeURIComponent(text)}`)).toBe(text);
  });
});

it("a crop from the corner comes back as it was", async () => {
  const picture = (await reviveObject({ type: "image", src: address(view), left: 0, top: 0, strokeWidth: 0 })) as FabricImage;
  picture.set({ width: 50, height: 40 });
  const again = (await reviveObject(picture.toObject() as never)) as FabricImage;
  expect([again.width, again.height, again.scaleX]).toEqual([50, 40, 1]);
});

it("a drawing with a foreign object leaves the page's pixels readable, and keeps its address", async () => {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20"><rect width="20" height="20" fill="#ff0000"/><foreignObject width="1" height="1"><i xmlns="http://www.w3.org/1999/xhtml"/></foreignObject></svg>`;
  const src = `${URL.createObjectURL(new Blob([drawing], { type: "image/svg+xml" }))}#drawing.svg`;
  const picture = (await reviveObject({ type: "image", src, left: 0, top: 0, strokeWidth: 0 })) as FabricImage;
  expect(colorAt(pageOf(20, 20, picture), 5, 5)).toEqual([255, 0, 0, 255]);
  expect(picture.getSrc()).toBe(src);
});
