/** Turns a drawing and a few words on it into the elements of a page. */
import type { ElementRecord } from "@wenucraft/design-format";
import { type Art, type ArtNode, type Box, decode, readArt, readAttributes } from "./art";
import { picture, shape, text, type Align } from "./elements";
import { font, type Cut } from "./fonts";
import type { Files } from "./files";

/** A picture made of the drawing's nodes `from` to `to`, cut to its box. */
export interface Cutting {
  name: string;
  from: number;
  to: number;
  box: Box;
}

export function compose(files: Files, name: string, cuttings: Cutting[]): { elements: ElementRecord[]; background: string } {
  const art = readArt(name);
  const elements: ElementRecord[] = [];
  let background = "#ffffff";
  art.nodes.forEach((node, index) => {
    const cutting = cuttings.find(({ from, to }) => index >= from && index <= to);
    if (cutting) {
      if (cutting.from === index) elements.push(cutPicture(files, art, cutting));
    } else if (index <= 1 && coversPage(node, art)) {
      background = node.attributes["fill"]!;
    } else {
      elements.push(...plain(node));
    }
  });
  return { elements, background };
}

/** Only the pictures of a drawing, for a page that goes with it. */
export function cutOut(files: Files, name: string, cuttings: Cutting[]): ElementRecord[] {
  const art = readArt(name);
  return cuttings.map((cutting) => cutPicture(files, art, cutting));
}

function cutPicture(files: Files, art: Art, { name, from, to, box }: Cutting): ElementRecord {
  const [left, top, right, bottom] = box;
  const [width, height] = [(right - left) * 2, (bottom - top) * 2];
  const ref = files.image(art.cut(from, to, box), "svg");
  return picture({ ref, name: `${name}.svg`, mime: "image/svg+xml", width, height, left, top, shown: right - left });
}

const coversPage = (node: ArtNode, art: Art) =>
  node.tag === "rect" && Number(node.attributes["width"]) === art.width && Number(node.attributes["height"]) === art.height;

/** A text, a box, an ellipse or level rules, as elements that can be edited. */
function plain(node: ArtNode): ElementRecord[] {
  const words = /^<g[^>]*>\s*<text([^>]*)>([^<]*)<\/text>\s*<\/g>$/.exec(node.markup);
  if (words) return plain({ tag: "text", attributes: readAttributes(words[1]!), text: decode(words[2]!), markup: "" });
  const a = node.attributes;
  const n = (name: string) => Number(a[name] ?? 0);
  const fill = a["fill"] === "none" ? "" : a["fill"]!;
  const paint = { fill, stroke: a["stroke"] ?? null, strokeWidth: n("stroke-width"), opacity: Number(a["opacity"] ?? 1) };
  switch (node.tag) {
    case "text": {
      const family = a["font-family"]!;
      return [text({
        text: node.text,
        font: font(family, `${heaviest(family, a["font-weight"])}${a["font-style"] === "italic" ? "i" : ""}` as Cut),
        size: n("font-size"),
        fill: a["fill"]!,
        x: n("x"),
        y: n("y"),
        align: ({ start: "left", middle: "center", end: "right" } as Record<string, Align>)[a["text-anchor"] ?? "start"]!,
        letterSpacing: n("letter-spacing"),
      })];
    }
    case "rect":
      return [shape("rect", "Panel", {
        ...stroked(n("x"), n("y"), paint.strokeWidth), width: n("width"), height: n("height"), rx: n("rx"), ry: n("rx"), ...paint,
      })];
    case "circle":
    case "ellipse": {
      const [rx, ry] = [n("r") || n("rx"), n("r") || n("ry")];
      return [shape("ellipse", "Disc", { ...stroked(n("cx") - rx, n("cy") - ry, paint.strokeWidth), width: rx * 2, height: ry * 2, rx, ry, ...paint })];
    }
    case "path":
      return rules(a["d"]!, a["stroke"]!, n("stroke-width"));
    case "defs":
      return [];
    default:
      throw new Error(`The drawing holds a <${node.tag}> that belongs to no picture.`);
  }
}

/** Fredoka's headline cut reads better on a party card. */
const heaviest = (family: string, weight = "400") => (family === "Fredoka" ? "600" : weight);

const stroked = (left: number, top: number, width: number) => ({ left: left - width / 2, top: top - width / 2 });

/** "M150 640h150" and the like: each rule becomes a thin box. */
function rules(path: string, fill: string, thickness: number): ElementRecord[] {
  return [...path.matchAll(/M(\d+) (\d+)h(\d+)/g)].map(([, x, y, length]) =>
    shape("rect", "Rule", { left: Number(x), top: Number(y) - thickness / 2, width: Number(length), height: thickness, fill }),
  );
}
