import { type model, withDots, withProps } from "@wenucraft/canvas-engine";
import { legalInXml } from "@wenucraft/design-format";
import { blendInSvg, cutsIntoPage } from "./blend-modes";
import { hideBeneathPictures } from "./beneath-pictures";
import { enlarge } from "./bleed/enlarge";
import { endingAtCut } from "./bleed/ending-at-cut";
import { writeBleed } from "./bleed/write-bleed";
import { gradientsApart } from "./faded-gradients";
import { freezeVideos } from "./freeze-videos";
import { joinLetters } from "./join-letters";
import { layeredStyleSvg } from "./layered-styles";
import { outlineGradients } from "./outline/gradient-letters";
import { outlineTexts, usesOutlinedFont } from "./outline/outline-texts";
import { outlineLettersFirst } from "./outlined-letters";
import { drawLettersBehindPictures, placeMasks } from "./masks";
import { type Undo, undoAll } from "./overrides";
import { withoutPageColour } from "./page-colour";
import { paintOf, withPlainStops } from "./paint";
import { partGroups } from "./part-groups";
import { placeLettersOnPaths } from "./path-texts";
import { rasteriseTextMasked, rasteriseUnserialisable } from "./pictures";
import { filtersFirst, leaveOutHiddenShadows, placeShadows, writeShadowsApart } from "./shadows";
import { sharePictures } from "./shared-pictures";
import { nameSources } from "./sources";
import { keepStrokeWidths, withoutOwnEffects } from "./strokes";
import { drawTextLines } from "./text-lines";
import { tintPhotos } from "./tint-photos";
import { leaveOutBesidePage, leaveOutHidden } from "./unseen";
import { placeWords } from "./words";

/** Lengths such as "5.25in". */
export interface SvgSize {
  width: string;
  height: string;
}

/** A sheet of this app's own, which nobody opens in another program; a cutting machine; or a file for whoever opens it. */
export type SvgUse = "print" | "cut" | "file";

/**
 * The drawn page as SVG text, with `bleedPx` page units around it. What SVG can't hold becomes a picture.
 * `outline`: texts in the fonts that were prepared for it become shapes. Without `background` the page colour is left out.
 * `spillOnly`: nobody cuts the page out of what is around it, which only keeps its edges from staying white.
 */
export function toSVG(size?: SvgSize, bleedPx = 0, outline = false, background = true, use: SvgUse = "file", spillOnly = false): string {
  const canvas = globalThis.orvaneCanvas;
  if (!canvas) throw new Error("No page has been drawn.");
  const write = () => {
    if (use === "print" && cutsIntoPage(canvas.getObjects())) throw new Error("An element cuts into others, which only a picture can show.");
    return withDots(dotsOf(canvas, size, bleedPx), () => writePage(canvas, size, bleedPx, outline, use, spillOnly));
  };
  return background ? write() : withoutPageColour(canvas, write);
}

const PRINT_DPI = 300;

/** A page of many inches may have few pixels. */
const dotsOf = ({ zun_canvas_width: width }: model.Canvas, size: SvgSize | undefined, bleed: number) =>
  size ? (PRINT_DPI * parseFloat(size.width)) / (width + 2 * bleed) : 0;

function writePage(canvas: model.Canvas, size: SvgSize | undefined, bleed: number, outline: boolean, use: SvgUse, spillOnly: boolean): string {
  const { zun_canvas_width: w, zun_canvas_height: h, backgroundColor: colour } = canvas;
  const whole = { x: -bleed, y: -bleed, width: w + 2 * bleed, height: h + 2 * bleed };
  const viewBox = size && use !== "print" ? asPrinted(whole, size) : whole;
  const objects = canvas.getObjects();
  const hasItsFont = (text: model.FabricText) => use === "print" || (outline && usesOutlinedFont(text));
  const undos: Undo[] = [];
  try {
    // First, what elements are: each looks at what the ones before it made of them.
    undos.push(freezeVideos(objects));
    undos.push(tintPhotos(objects));
    undos.push(partGroups(objects));
    undos.push(leaveOutHiddenShadows(objects));
    if (use !== "cut") undos.push(hideBeneathPictures(objects));
    const endings = bleed > 0 ? endingAtCut(canvas, bleed) : [];
    undos.push(enlarge(endings, canvas, bleed, !spillOnly));

    // Then, how they are written, in any order: what goes around an element has its place there.
    undos.push(placeLettersOnPaths(objects, use === "print"));
    // Programs that lack a text's font would draw words with places of their own over each other.
    undos.push(placeWords(objects, hasItsFont));
    // A machine would cut along both.
    if (use !== "cut") undos.push(outlineLettersFirst(objects, hasItsFont));
    // Around all letters and outlines.
    undos.push(drawTextLines(objects));
    undos.push(keepStrokeWidths(objects, use === "cut"));
    undos.push(placeShadows());
    if (use !== "cut") undos.push(writeShadowsApart(objects, use === "print"));
    if (use === "print") undos.push(gradientsApart(objects));
    undos.push(placeMasks(objects));
    // A machine cuts along all that a file holds: there, each shape stands once.
    undos.push(use === "cut" ? joinLetters(objects) : layeredStyleSvg(objects));
    if (outline) undos.push(outlineTexts(objects, use === "cut"));
    if (use === "print") undos.push(outlineGradients(objects));
    if (use === "file") undos.push(drawLettersBehindPictures(objects, hasItsFont));
    undos.push(rasteriseUnserialisable(objects, use === "print", use === "cut"));
    undos.push(rasteriseTextMasked(canvas));
    undos.push(blendInSvg(objects));
    if (use !== "print") undos.push(leaveOutHidden(objects));
    if (use === "cut") undos.push(leaveOutBesidePage(objects));
    if (!spillOnly) undos.push(writeBleed(endings, canvas, bleed, dotsOf(canvas, size, bleed)));

    // Last, since photos are known by their sources.
    const sources = nameSources(canvas.backgroundImage ? [canvas.backgroundImage, ...objects] : objects);
    undos.push(sources.undo);
    const { width, height } = size ?? { width: `${w}`, height: `${h}` };
    const serialise = () => tidied(canvas.toSVG({ width, height, viewBox }), use);
    // The colour covers the bleed, too.
    const { x, y } = viewBox;
    const isPlain = typeof colour === "string" && Boolean(colour);
    const page = isPlain ? `<rect x="${x}" y="${y}" width="${viewBox.width}" height="${viewBox.height}" ${paintOf(colour)}></rect>\n` : "";
    const svg = withProps(canvas, { backgroundColor: isPlain ? "" : colour }, serialise);
    const { drawings: [drawing], pictures } = sharePictures([svg.replace("</defs>\n", (defs) => defs + page)], "page-picture");
    return sources.insert(filtersFirst(drawing!).replace("</defs>\n", (defs) => pictures + defs));
  } finally {
    undoAll(undos)();
  }
}

/** A canvas has whole pixels: on a long sign, one in height would make all of it centimetres shorter, with bare ends. So its longer side counts. */
function asPrinted(page: { x: number; y: number; width: number; height: number }, size: SvgSize): typeof page {
  const ratio = parseFloat(size.width) / parseFloat(size.height);
  const [width, height] = page.width < page.height ? [page.height * ratio, page.height] : [page.width, page.width / ratio];
  const beyond = { x: (width - page.width) / 2, y: (height - page.height) / 2 };
  // The canvas was made for another size.
  if (Math.abs(beyond.x + beyond.y) > 0.5) return page;
  const round = (length: number) => Number(length.toFixed(3));
  return { x: round(page.x - beyond.x), y: round(page.y - beyond.y), width: round(width), height: round(height) };
}

function tidied(svg: string, use: SvgUse): string {
  const plain = legalInXml(withPlainStops(withoutOwnEffects(svg))).replace(/<desc>.*<\/desc>\n/, "");
  // A print size may differ from the canvas by less than a pixel: no white hair may show along the edge.
  return use === "print" ? plain.replace("<svg ", '<svg preserveAspectRatio="none" ') : plain;
}
