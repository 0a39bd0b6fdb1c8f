import { changedLetters, type model, NEW_TEXT, placesInOtherCase } from "@wenucraft/canvas-engine";
import { isCanvasField, isField, isPageField } from "../../ui/is-field";
import type { PageObject } from "../editing/editing";
import { isBeingTyped, isText, type TextObject } from "../editing/texts";
import { standInForText } from "./stand-in";

/** Where it begins and ends, counted in letters. */
type Selection = [number, number];

/** Remembers where in a text somebody types, and takes what they type meanwhile, until another text stands in its place. */
export function holdTyping(open: PageObject | null): (text?: PageObject) => void {
  const field = document.activeElement;
  if (isText(open) && isPageField(field)) return holdBeside(field, open);
  return isBeingTyped(open) ? holdOnCanvas(open) : () => {};
}

function holdOnCanvas(open: model.IText): (text?: PageObject) => void {
  const before = open.graphemeSplit(open.text);
  const selection: Selection = [open.selectionStart, open.selectionEnd];
  const typedMeanwhile = document.activeElement === open.hiddenTextarea ? standInForText() : () => "";
  return (text) => {
    const keyboard = document.activeElement;
    if (canBeTyped(text)) {
      text.enterEditing();
      // A placeholder is gone by now.
      [text.selectionStart, text.selectionEnd] = selectionIn(text.graphemeSplit(text.text), before, selection);
      text._updateTextarea();
    }
    const letters = typedMeanwhile();
    if (letters && isBeingTyped(text)) type(text.hiddenTextarea!, letters);
    // Somebody may be at another field by now.
    if (isField(keyboard) && !isCanvasField(keyboard)) keyboard.focus();
  };
}

/** The field beside the canvas stays, and shows what is typed meanwhile. */
function holdBeside(field: HTMLTextAreaElement, { graphemeSplit }: TextObject): (text?: PageObject) => void {
  const before = graphemeSplit(field.value);
  const selection = [field.selectionStart, field.selectionEnd].map((place) => graphemeSplit(field.value.slice(0, place)).length) as Selection;
  return (text) => {
    if (!isText(text)) return;
    const typed = changedLetters(before, graphemeSplit(field.value), graphemeSplit(field.value.slice(field.selectionEnd)).length).others;
    field.value = text.text;
    const letters = graphemeSplit(field.value);
    const [start, end] = selectionIn(letters, before, selection).map((place) => letters.slice(0, place).join("").length);
    field.setSelectionRange(start!, end!);
    if (typed.length > 0) type(field, typed.join(""));
  };
}

/** Letters along a curve are typed beside the page. */
const canBeTyped = (object?: PageObject): object is model.IText => object !== undefined && "enterEditing" in object;

/** One goes on behind what is different now. Where only capitals are, everything stays selected as it was. */
function selectionIn(now: string[], before: string[], [start, end]: Selection): Selection {
  // Who takes back the first words of a new text begins anew.
  if (now.join("") === NEW_TEXT) return [0, now.length];
  const places = placesInOtherCase(before, now);
  if (places) return [places[start]!, places[end]!];
  const change = changedLetters(before, now, before.length - end);
  const behind = change.start + change.others.length;
  return [behind, behind];
}

/** As by the keyboard. */
function type(field: HTMLTextAreaElement, letters: string): void {
  field.setRangeText(letters, field.selectionStart, field.selectionEnd, "end");
  field.dispatchEvent(new InputEvent("input"));
}
