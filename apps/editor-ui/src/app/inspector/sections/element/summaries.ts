import type { SelectionSummary } from "../../../state/canvas-bridge";
import { joined } from "../../joined";

type FontName = (stack: string) => string;

export const textSummary = ({ textStyle: text, fontSize }: SelectionSummary, fontName: FontName) =>
  text ? joined(fontName(text.fontFamily), fontSize ? String(Math.round(fontSize)) : null, text.bold && "Bold", text.italic && "Italic", text.underline && "Underline") : "";

/** What several elements have in common. */
export const severalSummary = ({ mixed, textStyle }: SelectionSummary, fontName: FontName) =>
  joined(
    mixed.length === 0 && "All the same",
    mixed.includes("fill") && "Several colours",
    textStyle && (mixed.includes("fontFamily") ? "Several fonts" : fontName(textStyle.fontFamily)),
  );
