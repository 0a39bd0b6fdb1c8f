import { type Canvas, type FabricObject, Path, Textbox, TextPath } from "../../model";
import { stylesOfCurve, stylesOfLines } from "../../objects/letter-styles";
import { CurvedText } from "../curved-text/curved-text";
import { middleOf, moveMiddle } from "./middle";
import { pathData, type TextPathOption } from "./path-data";
import { type AnyText, textSettings } from "./text-settings";

export interface CurveOption {
  radius: number;
  spacing: number;
}

/** The same text in another form. None of these is on a canvas yet. */

export function asCurvedText(text: AnyText, { radius, spacing }: CurveOption): CurvedText {
  const styles = text instanceof CurvedText ? text.styles : stylesOfCurve(text);
  return new CurvedText(text.text, { ...textSettings(text), styles, radius, spacing });
}

export function asTextPath(text: AnyText, pageWidth: number, option: TextPathOption): TextPath {
  const { pathAlign = "baseline" } = option;
  return new TextPath(text.text, { ...textSettings(text), styles: lineStyles(text), path: lineFor(pageWidth, option), pathAlign } as object);
}

/** Wide enough for the longest line, but no wider than the page. */
export function asTextbox(text: AnyText, pageWidth: number): Textbox {
  const box = new Textbox(text.text, { ...textSettings(text), styles: lineStyles(text) });
  if (text instanceof Textbox) return box;
  box.set({ width: Number.MAX_SAFE_INTEGER });
  const longest = Math.ceil(Math.max(...box._textLines.map((_line, index) => box.getLineWidth(index)))) + 1;
  box.set({ width: Math.min(longest, pageWidth / (Math.abs(text.scaleX) || 1)) });
  return box;
}

/** A text like this one, in its own form. */
export function copyOfText(text: AnyText): AnyText {
  const settings = { ...textSettings(text), styles: structuredClone(text.styles) };
  if (text instanceof CurvedText) return new CurvedText(text.text, settings);
  return text instanceof TextPath ? new TextPath(text.text, { ...settings, path: text.path } as object) : new Textbox(text.text, settings);
}

const lineStyles = (text: AnyText) => (text instanceof CurvedText ? stylesOfLines(text) : structuredClone(text.styles));

/** Letters run along it, and it isn't drawn itself. */
export const lineFor = (pageWidth: number, option: TextPathOption): Path => new Path(pathData(pageWidth, option), { fill: "", stroke: "", objectCaching: false });

/** Puts `next` in the place of `text`: as high in the stack, and with its letters where those of `text` were. */
export function putInPlace<T extends FabricObject>(canvas: Canvas, text: AnyText, next: T, isSetActive: boolean): T {
  const level = text.getZIndex();
  moveMiddle(next, middleOf(text));
  canvas.remove(text);
  canvas.insertAt(level, next);
  if (isSetActive) canvas.setActiveObject(next);
  canvas.renderAll();
  return next;
}
