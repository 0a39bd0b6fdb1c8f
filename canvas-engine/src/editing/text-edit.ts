import { NEW_TEXT, PLACEHOLDER_TEXT } from "../elements/text-box";
import { Textbox, type Canvas, type IText } from "../model";
import { rewriteText } from "../objects/rewrite-text";
import { updateFlowCopies } from "./flow-copies";
import { updateMaskCopies } from "./mask-copies";

/** Empties the placeholder when editing begins, and puts it back when nothing was typed. */
export const TextEditHook = {
  hook(canvas: Canvas) {
    canvas.on("text:editing:entered", ({ target }) => {
      // The caret stands still while the keyboard is elsewhere.
      target.hiddenTextarea?.addEventListener("focus", () => target.initDelayedCursor(true));
      // A double click selects one word: the other would stay behind what is typed.
      if (target.text === NEW_TEXT) target.once("mousedblclick", () => void (target.text === NEW_TEXT && target.cmdAll()));
      if (!isPlain(target) || target.text !== PLACEHOLDER_TEXT) return;
      replaceText(target, "");
      // Leaving without typing is no change.
      (target as unknown as { _textBeforeEdit: string })._textBeforeEdit = "";
    });
    canvas.on("text:editing:exited", ({ target }) => {
      if (!isPlain(target) || target.text !== "") return;
      replaceText(target, PLACEHOLDER_TEXT);
      updateFlowCopies(canvas);
      updateMaskCopies(canvas, "text_changed");
    });
  },
};

const isPlain = (text: IText) => text instanceof Textbox && text.type === "textbox" && !globalThis.eyeDropper;

function replaceText(text: IText, content: string) {
  rewriteText(text, content);
  text.setCoords();
  text.canvas?.renderAll();
}
