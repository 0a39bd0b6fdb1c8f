import { expect, test } from "vitest";
import { recolouredSvg, svgFileColors } from "./svg-text-colours";

const drawing = `<svg><style>#fade { fill: #f00 } #bad, .b{stroke:#0F0}</style>
  <linearGradient id="abc"><stop stop-color="#FF0000"/></linearGradient>
  <path fill="url(#abc)"/><path fill='url("#abc")'/><path style="fill:url(&quot;#abc&quot;);stroke:#abc"/>
  <use xlink:href="#fee"/><text fill="#ff000080">&#123;</text></svg>`;

test("an SVG file's colours are its colours alone", () => {
  expect(svgFileColors(drawing)).toEqual(["#ff0000", "#00ff00", "#aabbcc"]);
});

test("a file is read to its end, whatever it is full of", () => {
  expect(svgFileColors(`<text>${"#abc ".repeat(300_000)}${" ".repeat(300_000)}#abc</text>`)).toEqual(["#aabbcc"]);
});

test("recolouring finds a colour in both its forms, and leaves references alone", () => {
  expect(recolouredSvg(drawing, "#ff0000", "#0000ff")).toBe(drawing.replace("#f00 }", "#0000FF }").replace('"#FF0000"', '"#0000FF"'));
  expect(recolouredSvg(drawing, "#aabbcc", "#123456")).toBe(drawing.replace("stroke:#abc", "stroke:#123456"));
});
