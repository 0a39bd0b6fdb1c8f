import { model, registerHooks } from "@wenucraft/canvas-engine";
import { beforeAll, expect, test } from "vitest";
import { cdp } from "vitest/browser";
import { readDrawing } from "./read-drawing";

beforeAll(registerHooks);

const file = (content: string, attributes = 'width="100" height="100"') => `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" ${attributes}>${content}</svg>`;

/** Red on the left and blue on the right. */
const halves = (side: number) => {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = side;
  const ctx = canvas.getContext("2d")!;
  for (const [x, colour] of [[0, "red"], [side / 2, "blue"]] as const) {
    ctx.fillStyle = colour;
    ctx.fillRect(x, 0, side / 2, side);
  }
  return canvas.toDataURL();
};
const PHOTO = halves(200);

/** Enlarged, as small drawings are. */
const SIDE = 400;

async function pixelsOfBrowser(svg: string): Promise<Uint8ClampedArray> {
  const picture = await model.util.loadImage(`data:image/svg+xml,${encodeURIComponent(svg)}`);
  const ctx = new OffscreenCanvas(SIDE, SIDE).getContext("2d")!;
  ctx.drawImage(picture, 0, 0, SIDE, SIDE);
  return ctx.getImageData(0, 0, SIDE, SIDE).data;
}

async function pixelsOf(parts: model.FabricObject[]): Promise<Uint8ClampedArray> {
  const page = new model.StaticCanvas(undefined, { width: SIDE, height: SIDE, enableRetinaScaling: false, renderOnAddRemove: false });
  page.setZoom(SIDE / 100);
  // As they are once the page was saved and opened.
  page.add(...(await model.reviveObjects(parts.map((part) => JSON.parse(JSON.stringify(part))))));
  page.renderAll();
  return page.getContext().getImageData(0, 0, SIDE, SIDE).data;
}

const box = (more: string) => `<rect x="20" y="20" width="40" height="40" ${more}/>`;

test.each<[string, string, string?]>([
  ["an outline beside a fill", `${box('fill="red"')}${box('fill="none" stroke="black" stroke-width="12"')}`],
  ["outlines in scaled, slanted and turned groups", `<g transform="scale(5)"><g transform="rotate(30 5 0)"><path d="M6 4h6v6" fill="none" stroke="teal" stroke-width="2"/></g></g><g transform="matrix(2 0 1 .5 0 60)"><circle cx="15" cy="30" r="12" fill="gold" stroke="navy" stroke-width="6" stroke-dasharray="9 4"/></g>`],
  ["a style sheet, and the colour of the words around it", `<style>:root { color: #2980b9 } .sky { fill: currentColor } .Sky { fill: red } g > path { stroke: #c0392b; stroke-width: 2mm }</style>${box('class="sky"')}<g><path d="M10 80H90"/></g>`],
  ["points without spaces, percents and round corners", '<polygon points="10,10 40-5-5,40" fill="green"/><rect x="50%" y="50%" width="40%" height="30%" rx="9" fill="purple"/><ellipse cx="70" cy="20" rx="20" ry="9"/>'],
  ["a mask with a hole, which shows its grey part faintly", `<mask id="m"><circle cx="50" cy="50" r="45" fill="#fff"/><path d="M50 0h50v100h-50z" fill="#555"/><circle cx="50" cy="50" r="15"/></mask><path d="M0 0h100v100H0z" fill="#d35400" mask="url(#m)"/>`],
  ["a mask of a photo that covers its box", `<mask id="m"><image href="${PHOTO}" x="20" width="30" height="90" preserveAspectRatio="xMinYMin slice"/></mask><path d="M0 0h100v100H0z" mask="url(#m)"/>`],
  ["a mask of a pattern and a photo", `<pattern id="p" width="10" height="10" patternUnits="userSpaceOnUse"><path d="M0 0h5v10h-5z" fill="#fff"/></pattern><mask id="m"><path d="M0 0h100v50h-100z" fill="url(#p)"/><image href="${PHOTO}" y="50" width="50" height="50"/></mask><path d="M0 0h100v100H0z" mask="url(#m)"/>`],
  ["a clip path of several shapes within another one", '<clipPath id="a"><circle r="80"/></clipPath><clipPath id="b" clipPathUnits="objectBoundingBox"><circle r=".5"/><circle cx=".6" cy=".4" r=".3"/></clipPath><g clip-path="url(#a)"><path clip-path="url(#b)" d="M0 0H100V100Z"/></g>'],
  ["a group that is half transparent as a whole", `<g opacity=".5">${box('fill="red"')}<circle cx="60" cy="60" r="20" fill="blue"/></g>`],
  ["what is repeated, and what isn't shown", `<defs><symbol id="s" viewBox="0 0 10 10"><path d="M0 0h10v10z"/></symbol><g id="twice"><use xlink:href="#s" width="20" height="20"/><use href="#s" x="30" width="10" height="10"/></g></defs><use href="#twice" y="10" fill="olive"/><use href="#twice" transform="translate(0 50) scale(2)" fill="red"/><g display="none">${box("")}</g><switch><path systemLanguage="xx" d="M0 0h99v99z"/><path d="M80 0h20v20z"/></switch><g id="self"><use href="#self"/></g>`],
  ["gradients on fills and outlines", `<linearGradient id="l" cx="9" gradientTransform="rotate(20)"><stop stop-color="red"/><stop offset="1" stop-color="blue" stop-opacity=".4"/></linearGradient><radialGradient id="r" x1="9" xlink:href="#l" gradientUnits="userSpaceOnUse" cx="70" cy="60" r="30" gradientTransform="matrix(1 0 0 .5 0 30)"/><g transform="skewX(-20)"><rect x="30" width="60" height="30" fill="url(#l)"/></g><rect x="35" y="45" width="50" height="40" fill="none" stroke="url(#r)" stroke-width="12"/>`],
  ["gradients that begin again or run back", `<linearGradient id="l" x2=".3" gradientTransform="rotate(20)" spreadMethod="reflect"><stop offset=".2" stop-color="red"/><stop offset="1" stop-color="blue"/></linearGradient><radialGradient id="r" xlink:href="#l" spreadMethod="repeat" gradientUnits="userSpaceOnUse" cx="70" cy="60" fx="68" r="15"/><rect x="30" width="60" height="30" fill="url(#l)"/><rect x="35" y="45" width="50" height="40" fill="url(#r)"/>`],
  ["a soft shadow", `<filter id="soft" x="-1" y="-1" width="3" height="3"><feFlood flood-opacity="0" result="ground"/><feBlend in="SourceGraphic" in2="ground"/><feGaussianBlur stdDeviation="3"/></filter><path d="M0 0h100v100H0z" fill="#fff"/><g transform="translate(8 8)">${box('fill="navy" opacity=".6" style="filter: url(#soft)"')}</g>${box('fill="gold"')}`],
  ["a pattern, and a photo that fills a shape", `<pattern id="dots" x="4" y="-3" width="20" height="20" patternUnits="userSpaceOnUse" patternTransform="rotate(30)"><path d="M4 4h12v12h-12z" fill="crimson"/></pattern><pattern id="photo" width="1" height="1" patternContentUnits="objectBoundingBox"><image href="${PHOTO}" width="1" height="1"/></pattern><circle cx="30" cy="30" r="28" fill="url(#dots)"/><circle cx="70" cy="70" r="28" fill="url(#photo)"/>`],
  ["a pattern of thousands of tiles", '<pattern id="dots" viewBox="5 5 2 2" width="2" height="2" patternUnits="userSpaceOnUse"><path d="M5 5h1v4h-1z" fill="crimson"/></pattern><g fill="url(#dots)"><path d="M0 0h100v100h-100z"/><path d="M0 0h100"/><path d="nonsense"/></g>'],
  ["a faint pattern whose tiles have another shape than what is in them", '<pattern id="p" viewBox="0 0 10 10" width="40" height="20" patternUnits="userSpaceOnUse"><circle cx="5" cy="5" r="5" fill="crimson"/></pattern><path d="M0 0h100v100h-100z" fill="url(#p)" fill-opacity=".5"/>'],
  ["a pattern in a pattern, on a ground that is far larger than the page", '<pattern id="in" width="4" height="4" patternUnits="userSpaceOnUse"><path d="M0 0h2v2h-2z" fill="crimson"/></pattern><pattern id="p" width="20" height="20" patternUnits="userSpaceOnUse"><path d="M0 0h12v12h-12z" fill="url(#in)"/></pattern><path d="M-900 -900h2000v2000h-2000z" fill="url(#p)"/>'],
  ["words with an outline behind them", '<path d="M0 0h100v100h-100z" fill="green"/><pattern id="p" width="1" height="1"><path d="M0 0h99v99h-99z" fill="crimson"/></pattern><g font-size="40" stroke="white" stroke-width="8" paint-order="stroke"><text x="10" y="40">HI</text><text x="10" y="90" fill="url(#p)">HI</text></g>'],
  ["outlines and words painted with a pattern", '<pattern id="p" width="20" height="20" patternUnits="userSpaceOnUse"><path d="M0 0h10v30h-10z" fill="crimson"/></pattern><g stroke="url(#p)" stroke-width="16"><path d="M10 10H90"/><circle cx="20" cy="20" r="10" transform="matrix(2 0 1 1 0 20)" fill="gold" stroke-opacity=".5"/></g><text y="95" font-size="25" fill="url(#p)">II</text>'],
  ["words", '<text x="50" y="40" font-size="30" font-family="monospace" text-anchor="middle">a<tspan fill="red" dy="30">bc</tspan></text><text x="90" y="95" font-size="20" text-anchor="start" direction="rtl">של <tspan fill="red">ום</tspan></text>'],
  ["a coloured word among others, and one with a gradient", `<linearGradient id="l"><stop stop-color="red"/><stop offset="1" stop-color="blue"/></linearGradient><g font-size="24" font-weight="bold">
    <text y="30">An <tspan fill="red">II</tspan> HH
    <title>Tip</title></text><text x="10" y="80" fill="url(#l)">HH<tspan fill="green">II</tspan></text></g>`],
  ["a link in a text, and the text's title", '<text y="40" font-size="30">I <a href="#">HH</a><title>Tip</title></text>'],
  ["words that are moved by spaces, and single letters that are raised", '<g font-size="20" font-family="monospace"><text xml:space="preserve" y="40">a   b <tspan fill="red">  c</tspan></text><text y="80" dy="0 9 -9">H2O</text></g>'],
  ["photos that cover their box, or lie at its side", `<image href="${PHOTO}" width="30" height="90" preserveAspectRatio="xMaxYMin slice"/><image href="${PHOTO}" x="40" width="30" height="90" preserveAspectRatio="xMinYMax"/>`],
  ["a heat map with a pixel for each value", `<g image-rendering="pixelated"><image href="${halves(2)}" width="90" height="40" preserveAspectRatio="none"/><image href="${halves(2)}" y="50" width="90" height="40"/></g>`],
  ["drawings within the drawing that end at their frames", '<svg x="10" y="10" width="60" height="30" viewBox="2 2 6 6" preserveAspectRatio="xMinYMin slice"><circle cx="5" cy="5" r="4"/></svg><svg width="30" height="30" transform="translate(40 55) rotate(20)"><circle r="25" fill="red"/></svg><svg x="10" y="60" width="9" height="9" overflow="visible"><path d="M0 0h20v20z"/></svg>'],
  ["a clip path that is cut itself", '<clipPath id="a"><circle cx="40" cy="50" r="30"/></clipPath><clipPath id="b" clip-path="url(#a)"><circle cx="60" cy="50" r="30"/></clipPath><path d="M0 0h100v100H0z" clip-path="url(#b)"/>'],
  ["a clip path that repeats more than a shape", '<defs><circle id="shape" r="60"/><use id="again" href="#shape"/></defs><clipPath id="a"><use href="#shape"/></clipPath><clipPath id="b"><use href="#again"/></clipPath><path d="M0 0H100V100Z" clip-path="url(#a)"/><path d="M0 0V100H100Z" fill="red" clip-path="url(#b)"/>'],
  ["what reaches beyond the drawing's frame", '<circle cx="20" cy="10" r="18" fill="tomato"/><path d="M900 0h9v9z"/>', 'viewBox="10 0 20 20"'],
  ["words beside the drawing's frame", '<path d="M2 2h9v9z"/><text x="2" y="-4">Draft</text>', 'viewBox="0 0 20 20"'],
])("a drawing looks on a page as its file does: %s", async (_, content, attributes) => {
  const svg = file(content, attributes);
  const { parts } = await readDrawing(svg);
  const [wanted, drawn] = [await pixelsOfBrowser(svg), await pixelsOf(parts)];
  const wrong = wanted.filter((value, at) => Math.abs(value - drawn[at]!) > 48).length;
  expect(wanted.some((value) => value > 0)).toBe(true);
  expect(wrong / wanted.length).toBeLessThan(0.003);
  // Whoever selects it sees a frame around what there is.
  const { width, height } = new model.Group(parts);
  expect(Math.max(width, height)).toBeLessThan(101);
});

test("what is nothing, and what holds itself, is left out of a drawing", async () => {
  const { parts } = await readDrawing(file(`<path/><path d="nonsense"/><path d="M9 9"/><g transform="scale(0)">${box('stroke="red"')}</g><polygon points=""/><image href="photo.png" width="9" height="9"/>
    <pattern id="p" width=".1" height=".1"><rect width="9" height="9" fill="url(#p)"/></pattern><mask id="m"><rect width="9" height="9" fill="#555" mask="url(#m)"/></mask>
    <clipPath id="c" clip-path="url(#c)"><circle r="99"/></clipPath>
    ${box('fill="url(#p)"')}${box('mask="url(#m)"')}${box('clip-path="url(#c)"')}${box('id="seen"')}`));
  expect(JSON.parse(JSON.stringify(parts))).toMatchObject([{ type: "path", left: 20, width: 40 }]);
});

test.each<[string, string]>([
  ["a pattern of a photo", `<pattern id="p" width=".01" height=".01"><image href="${PHOTO}" width="4" height="4"/></pattern>${box('fill="url(#p)"')}`],
  ["a photo that stands in many places", `<image id="i" href="${PHOTO}#${"a".repeat(100_000)}" width="4"/>${'<use href="#i" x="9"/>'.repeat(99)}`],
])("%s doesn't make a huge page of a small file", async (_, content) => {
  expect(JSON.stringify((await readDrawing(file(content))).parts).length).toBeLessThan(4_000_000);
});

test("a text as long as a book is read before it holds up the page", { timeout: 20_000 }, async () => {
  expect((await readDrawing(file(`<text y="50">${"word ".repeat(5000)}</text>`))).parts).toHaveLength(1);
});

test("a line that doesn't grow along is as wide as its file says", async () => {
  const { parts: [line] } = await readDrawing(file('<g transform="scale(20)"><path d="M1 1h3" stroke="red" stroke-width="2" vector-effect="non-scaling-stroke"/></g>'));
  expect(line!.strokeWidth).toBeCloseTo(2);
});

test.each<[string, string, string?]>([
  ["lies beside its page", '<path d="M-90 -90h50v50z"/>'],
  ["has no page of its own", '<path d="M0 0h900v900z"/>', 'width="100%"'],
  ["holds a turned icon", '<symbol id="icon" viewBox="0 0 9 9"><path d="M0 0h9v9z"/></symbol><use href="#icon" width="40" height="40" transform="rotate(30) translate(40)"/>'],
  ["holds another with an empty view box", '<svg viewBox=""><path d="M0 0h90v90z"/></svg>'],
])("a drawing that %s is whole", async (_, content, attributes) => {
  expect((await readDrawing(file(content, attributes))).parts).toMatchObject([{ type: "path" }]);
});

test("a line has the colour of its stroke alone", async () => {
  expect((await readDrawing(file('<line x1="9" x2="90" y1="50" y2="50" stroke="red"/>'))).parts).toMatchObject([{ type: "path", fill: null }]);
});

test("a drawing with other colours for dark screens keeps those for white paper", async () => {
  // The test's page is always light, and so is what it frames.
  await (cdp() as { send(method: string, options: object): Promise<unknown> }).send("Emulation.setEmulatedMedia", { features: [{ name: "prefers-color-scheme", value: "" }] });
  document.documentElement.style.colorScheme = "dark";
  const { parts } = await readDrawing(file(`<style>:root { color-scheme: light dark } @media (prefers-color-scheme: dark) { .night { fill: white } }</style>${box('style="fill: light-dark(black, white)"')}${box('class="night"')}`));
  document.documentElement.style.colorScheme = "";
  expect(parts.map(({ fill }) => fill)).toEqual(["#000000", "#000000"]);
});

test("what designs can't show of a drawing is named", async () => {
  const marker = '<marker id="m"><path d="M0 0h9v9z"/></marker>';
  const { missing } = await readDrawing(file(`${marker}<image href="photo.png" width="9" height="9"/><path d="M0 0h9v9" marker-end="url(#m)"/><foreignObject width="9" height="9"/><path d="M9 9h9v9z" display="none" marker-end="url(#m)"/>`));
  expect(missing).toEqual(["linked pictures", "arrowheads", "HTML texts"]);
  const plain = await readDrawing(file(`<image width="9" height="9"/><switch><foreignObject width="9" height="9"/><text y="20">Plain</text></switch>`));
  expect(plain).toMatchObject({ missing: [], parts: [{ text: "Plain" }] });
});

test("a drawing whose masks multiply is refused before it holds up the page", async () => {
  const masks = Array.from({ length: 9 }, (_, at) => `<mask id="m${at}">${box(`fill="#555" mask="url(#m${at + 1})"`).repeat(3)}</mask>`);
  await expect(readDrawing(file(`${masks.join("")}${box('mask="url(#m0)"')}`))).rejects.toThrow("repeats too much");
});
