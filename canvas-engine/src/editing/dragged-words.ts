import { type Canvas, IText } from "../model";
import { choose } from "../objects/caret";

interface Range {
  selectionStart: number;
  selectionEnd: number;
}

/** What the object model keeps to itself. */
type Source = IText & { draggableTextDelegate: { getDragStartSelection(): Range | undefined } };

/** Words can be dragged within a text, into another one, and into fields of the page. */
export const DraggedWordsHook = {
  hook(canvas: Canvas) {
    canvas.on("text:editing:entered", ({ target }) => {
      // The browser would delete them where the keys arrive, and the object model as many letters again.
      target.hiddenTextarea?.addEventListener("beforeinput", (event) => {
        if (event.inputType === "deleteByDrag") event.preventDefault();
      });
    });
    let before = "";
    canvas.on("dragstart", ({ target }) => void (before = (target as Source).text));
    canvas.on("dragend", ({ e, target, dropTarget }) => {
      const dragged = target instanceof IText && (target as Source).draggableTextDelegate.getDragStartSelection();
      if (!dragged) return;
      // No text took them: other fields get a copy, and just beside a text the browser tells of a move that never was.
      if (target === dropTarget && target.text === before) Object.defineProperty(e.dataTransfer, "dropEffect", { value: "none" });
      // Dropped into the field that shows the same text, they stand elsewhere by now.
      if (target.isEditing) Object.assign(dragged, { selectionStart: target.selectionStart, selectionEnd: target.selectionEnd });
    });
    canvas.on("drop:after", ({ e, didDrop, dropTarget }) => {
      if (!didDrop || !(dropTarget instanceof IText)) return;
      // The object model counts an emoji as two, and the next key would delete what follows.
      const words = e.dataTransfer!.getData("text/plain").replace(/\s*\n$/, "");
      choose(dropTarget, dropTarget.selectionStart, dropTarget.selectionStart + dropTarget.graphemeSplit(words).length);
    });

    // With a picture from a web browser comes its address, which is no text for a design.
    canvas.on("dragover", refuseFiles);
    canvas.on("drop:before", refuseFiles);
  },
};

function refuseFiles({ e }: { e: DragEvent }) {
  if (e.dataTransfer?.types.includes("Files")) e.preventDefault();
}
