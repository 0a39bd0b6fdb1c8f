import { growAsNeeded, keepMiddle, type model } from "@wenucraft/canvas-engine";
import type { Editing, PageCanvas, PageObject } from "../../../editing/editing";
import { numberOf, writeZun } from "../../../editing/element-styles";
import { finishTyping, isText, type TextObject } from "../../../editing/texts";
import { align, type CurvedObject, isCurved, readCurve } from "./curves";
import { renewMaskCopies } from "./mask-copies";
import { isOnPath, measureText, pathOptions, readTextPath, rememberPath, type TextPathSummary } from "./text-paths";

/** Puts a text of another form in a text's place. */
type Convert = (text: TextObject, isActive: boolean) => PageObject;

/** A text is a box of lines, a curve, or letters on a path. Each is an object of its own kind, with the same id. */
export const forms = (editing: Editing) => {
  function replace(convert: Convert, commit: boolean): void {
    const text = replaceText(editing, editing.active() as TextObject, convert);
    editing.change([text], () => {}, commit);
  }

  return {
    setCurved(on: boolean, commit = true): void {
      const text = editing.active();
      const curve = text && readCurve(text);
      if (!curve || curve.on === on) return;
      const canvas = editing.canvas()!;
      replace(on ? toCurve(canvas, curve.max, curve.spacing) : toBox(canvas), commit);
    },

    setTextPath(on: boolean, commit = true): void {
      const text = editing.active();
      const path = text && readTextPath(text);
      if (!path || path.on === on) return;
      const canvas = editing.canvas()!;
      replace(on ? toPath(canvas, path) : toBox(canvas), commit);
    },
  };
};

/** Gives a text that begins to repeat another one that one's form. */
export function takeFormOf(editing: Editing, text: TextObject, leader: TextObject): TextObject {
  if (text.type === leader.type) return text;
  const canvas = editing.canvas()!;
  if (isCurved(leader)) return replaceText(editing, text, toCurve(canvas, leader.radius, leader.spacing));
  if (isOnPath(leader)) return replaceText(editing, text, toPath(canvas, readTextPath(leader)!));
  return leader.type === "textbox" ? replaceText(editing, text, toBox(canvas)) : text;
}

const toCurve = (canvas: PageCanvas, radius: number, spacing: number): Convert => (text, isActive) => {
  const { lean, slant } = readCurve(text) ?? { lean: 0, slant: 0 };
  const curve = text.toCurvedText(canvas, { radius, spacing }, isActive) as unknown as CurvedObject;
  const { textAlign } = curve;
  rememberWidth(curve, text);
  keepMiddle(curve, () => {
    curve.set({ distortLean: lean, distortSlant: slant, textAlign: "center" } as object);
    align(curve, textAlign);
  });
  return curve;
};

function rememberWidth(bent: PageObject, text: TextObject): void {
  if (text.type !== "textbox") return;
  const { width, text: words, textLines } = text as model.Textbox;
  writeZun(bent, { widthBefore: width, wrappedBefore: textLines.length > words.split("\n").length || undefined });
}

const toPath = (canvas: PageCanvas, path: TextPathSummary): Convert => (text, isActive) => {
  rememberPath(text, path, measureText(text));
  text.set({ zunTextPathType: path.shape });
  rememberWidth(text, text);
  return text.toTextPath(canvas, pathOptions(text, path), isActive);
};

const toBox = (canvas: PageCanvas): Convert => (text, isActive) => {
  const box = text.toTextbox(canvas, isActive);
  const textAlign = box.zunStyles?.["textAlignBefore"] as model.Textbox["textAlign"] | undefined;
  const width = numberOf(box.zunStyles?.["widthBefore"]) ?? (box.text.trim() ? 0 : 10 * box.fontSize);
  // The room beside its lines is there again; only lines that were broken at that width are so once more.
  if (box.width < width || box.zunStyles?.["wrappedBefore"]) keepMiddle(box, () => box.set({ width }));
  // One that had outgrown its box may have smaller letters now.
  keepMiddle(box, () => growAsNeeded(box, () => {}));
  if (textAlign && box.textAlign === "center") keepMiddle(box, () => box.set({ textAlign }));
  writeZun(box, { textAlignBefore: undefined, widthBefore: undefined, wrappedBefore: undefined });
  return box.set({ zunTextPathType: "" });
};

/** The texts that repeat it take the same form, and the pictures that it masks its new outline. */
function replaceText(editing: Editing, text: TextObject, convert: Convert): TextObject {
  const canvas = editing.canvas()!;
  finishTyping(editing);
  const followers = text.zunGetFollowers().filter(isText);
  const next = convert(text, true) as TextObject;
  const others = followers.map((follower) => convert(follower, false));
  next.zunUpdateFlowObject();
  renewMaskCopies(canvas, [next, ...others]);
  return next;
}
