import { NEW_TEXT, PLACEHOLDER_TEXT } from "../elements/text-box";
import { type Canvas, type FabricObject, IText, Textbox } from "../model";
import { growAsNeeded } from "../objects/grown-box";
import { tidyPastedText } from "../objects/pasted-text";
import { rewriteText } from "../objects/rewrite-text";
import { withProps } from "../util/with-props";
import { tellLeader, updateFlowCopies } from "./flow-copies";
import { updateMaskCopies } from "./mask-copies";

/** Empties the placeholder when editing begins, and puts it back when nothing was typed. */
export const TextEditHook = {
  hook(canvas: Canvas) {
    canvas.on("text:editing:entered", ({ target }) => {
      // The caret stands still while the keyboard is elsewhere.
      target.hiddenTextarea?.addEventListener("focus", () => target.initDelayedCursor(true));
      if (target.hiddenTextarea) tidyPastedText(target.hiddenTextarea);
      // A double click selects one word: the other would stay behind what is typed.
      if (target.text === NEW_TEXT) target.once("mousedblclick", () => void (target.text === NEW_TEXT && target.cmdAll()));
      if (!isPlain(target) || target.text !== PLACEHOLDER_TEXT) return;
      growAsNeeded(target, () => rewriteText(target, ""));
      target.setCoords();
      canvas.renderAll();
      // Leaving without typing is no change.
      (target as unknown as { _textBeforeEdit: string })._textBeforeEdit = "";
    });
    canvas.on("text:editing:exited", ({ target }) => {
      if (!isPlain(target) || target.text !== "") return;
      putPlaceholder(canvas, target);
      canvas.renderAll();
    });
  },
};

/** Reads a page as it is once nobody types: a text that is open and empty has its placeholder then. */
export function readAsLeft<T>(canvas: Canvas, read: () => T): T {
  const text = canvas.getActiveObject();
  if (!(text instanceof IText) || !text.isEditing || !isPlain(text) || text.text !== "") return read();
  const { styles, width, left, top, zunStyles } = text;
  // The keyboard doesn't hear of it.
  return withProps(text, { isEditing: false }, () => {
    putPlaceholder(canvas, text);
    try {
      return read();
    } finally {
      text.set({ text: "", styles, width, left, top, zunStyles });
      bringAlong(canvas, text);
    }
  });
}

/** A text that is typed on the page. */
export const isPlain = (text: FabricObject | IText): text is Textbox => text instanceof Textbox && text.type === "textbox" && !globalThis.eyeDropper;

function putPlaceholder(canvas: Canvas, text: IText) {
  growAsNeeded(text, () => rewriteText(text, PLACEHOLDER_TEXT));
  bringAlong(canvas, text);
}

function bringAlong(canvas: Canvas, text: IText) {
  text.setCoords();
  tellLeader(text);
  updateFlowCopies(canvas);
  updateMaskCopies(canvas, "text_changed");
}
