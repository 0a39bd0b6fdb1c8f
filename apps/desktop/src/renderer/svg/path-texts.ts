import { canvasOf, type model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { type Undo, undoAll } from "./overrides";

type PathText = model.FabricText & { path: model.Path };

/** Which line of the letters runs along the path; SVG places them by their baseline only. */
const CANVAS_LINES: Partial<Record<string, CanvasTextBaseline>> = { center: "middle", ascender: "top", descender: "bottom" };

/** Moves the letters of texts along a path to where the page shows them. */
export const placeLettersOnPaths = (objects: model.FabricObject[]): Undo =>
  undoAll(visibleObjects(objects).filter((object): object is PathText => "path" in object && "pathAlign" in object && Boolean(object.path)).map(placeLetters));

function placeLetters(text: PathText): Undo {
  const own = text.__charBounds;
  const drop = baselineBelow(text);
  text.__charBounds = own.map((line) =>
    line.map((letter) => {
      const { renderLeft, renderTop, angle = 0 } = letter;
      if (renderLeft === undefined || renderTop === undefined) return letter;
      return { ...letter, renderLeft: renderLeft - Math.sin(angle) * drop, renderTop: renderTop + Math.cos(angle) * drop };
    }),
  );
  return () => (text.__charBounds = own);
}

/** How far the baseline lies below the line that runs along the path. */
function baselineBelow(text: PathText): number {
  const [, ctx] = canvasOf(1, 1);
  ctx.font = text._getFontDeclaration();
  const ascent = (line: CanvasTextBaseline) => {
    ctx.textBaseline = line;
    return ctx.measureText("H").actualBoundingBoxAscent;
  };
  return ascent("alphabetic") - ascent(CANVAS_LINES[text.pathAlign] ?? "alphabetic");
}
