import { canvasOf, model, withProps } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

/** What the object model keeps to itself. */
type Text = model.FabricText & { getSvgSpanStyles(style: model.TextStyleDeclaration, keepsSpaces?: boolean): string };
type Box = ReturnType<typeof model.util.makeBoundingBoxFromPoints>;

interface Word extends Box {
  /** Where all words of a part are written at once, their outlines lie behind them. */
  part: number;
}

/**
 * SVG draws a text part by part, each with its outline, which covers the letters before it. On the page, all outlines lie behind all letters.
 * `hasPlacedWords`: whether each word of a text has a place of its own.
 */
export const outlineLettersFirst = (objects: model.FabricObject[], hasPlacedWords: (text: model.FabricText) => boolean): Undo =>
  undoAll(
    visibleObjects(objects)
      .filter((object): object is Text => object instanceof model.FabricText)
      .flatMap((text) => [keepLettersBare(text), writeOutlinesFirst(text, hasPlacedWords(text))]),
  );

/** In SVG, a letter without an outline has that of its text. */
function keepLettersBare(text: Text): Undo {
  const { getSvgSpanStyles: styleOf } = text;
  return override(text, "getSvgSpanStyles", (style, keepsSpaces) => {
    const { stroke = text.stroke, strokeWidth = text.strokeWidth } = style;
    return styleOf.call(text, stroke && strokeWidth ? style : { ...style, stroke: text.stroke && "rgba(0,0,0,0)" }, keepsSpaces);
  });
}

function writeOutlinesFirst(text: Text, hasPlacedWords: boolean): Undo {
  const write = text._toSVG;
  return override(text, "_toSVG", () => {
    const whole = write.call(text);
    const parts = whole.join("").split("<tspan").length - 1;
    if (parts < 2 || !hasOutline(text) || !outlinesMeetLetters(text, hasPlacedWords)) return whole;
    const { opacity } = text;
    // Together: no outline shines through its letter.
    return withProps(text, { opacity: 1 }, () => {
      const [ground = "", ...outlines] = writeWithout("fill", text, write);
      const [, ...letters] = writeWithout("stroke", text, write);
      return [ground, `<g opacity="${opacity}">\n`, ...(text.paintFirst === "stroke" ? [...outlines, ...letters] : [...letters, ...outlines]), "</g>\n"];
    });
  });
}

const hasOutline = (text: Text) => text.hasStroke() || text.styleHas("stroke");

function writeWithout(paint: "fill" | "stroke", text: Text, write: Text["_toSVG"]): string[] {
  const { getSvgSpanStyles: styleOf, getCompleteStyleDeclaration: lookOf, [paint]: own } = text;
  // Letters may have a paint of their own.
  const getSvgSpanStyles: Text["getSvgSpanStyles"] = (style, keepsSpaces) => styleOf.call(text, { ...style, [paint]: undefined }, keepsSpaces);
  // Or that of their text: parted from the others there, their outlines would stand beside them.
  const getCompleteStyleDeclaration: typeof lookOf = function (this: Text, line, letter) {
    return withProps(this, { [paint]: own }, () => lookOf.call(this, line, letter));
  };
  return withProps(text, { [paint]: "", getSvgSpanStyles, getCompleteStyleDeclaration }, () => write.call(text));
}

/** Whether the outline of a word reaches one of another part. Where none does, the text stays one text, for whoever changes it. */
function outlinesMeetLetters(text: Text, hasPlacedWords: boolean): boolean {
  const [, ctx] = canvasOf(1, 1);
  const words: Word[] = [];
  let parts = 0;
  let reach = 0;
  ctx.strokeText = () => void (reach = Math.max(reach, (ctx.lineWidth / 2) * (ctx.lineJoin === "miter" ? ctx.miterLimit : 1)));
  ctx.fillText = (letters, x, y) => {
    // A further outline is drawn without its letters.
    if (ctx.fillStyle === "rgba(0, 0, 0, 0)") return;
    parts++;
    words.push(...inkOf(letters, x, y, ctx).map((ink) => ({ ...ink, part: hasPlacedWords ? parts++ : parts })));
  };
  text._render(ctx);
  // From the top: those far below need no look.
  words.sort((a, b) => a.top - b.top);
  return words.some((word, at) => {
    for (let below = at + 1; below < words.length && words[below]!.top - word.top - word.height < reach; below++) {
      const { left, width, part } = words[below]!;
      if (part !== word.part && Math.max(word.left, left) - Math.min(word.left + word.width, left + width) < reach) return true;
    }
    return false;
  });
}

/** The boxes around the words of what is drawn at once. */
function inkOf(letters: string, x: number, y: number, ctx: CanvasRenderingContext2D): Box[] {
  const toText = ctx.getTransform();
  return Array.from(letters.matchAll(/\S+/g), ({ 0: word, index }) => {
    const start = x + ctx.measureText(letters.slice(0, index)).width;
    const ink = ctx.measureText(word);
    const sides = [start - ink.actualBoundingBoxLeft, start + ink.actualBoundingBoxRight];
    const corners = sides.flatMap((x) => [y - ink.actualBoundingBoxAscent, y + ink.actualBoundingBoxDescent].map((y) => toText.transformPoint({ x, y })));
    return model.util.makeBoundingBoxFromPoints(corners.map(({ x, y }) => new model.Point(x, y)));
  });
}
