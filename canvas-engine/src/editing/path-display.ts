import { Path, type Canvas, type TextPath } from "../model";

export const PATH_DISPLAY = "tmpShowPathTextPath";

/** Shows the line that the active text runs along, or takes it away. */
export function showPath(canvas: Canvas, isShown = false) {
  const text = canvas.getActiveObject();
  if (text?.type !== "textPath") return;
  const display = canvas.getItem(PATH_DISPLAY) as Path | null;
  if (isShown) placeOn(text as TextPath, display ?? addDisplay(canvas));
  else if (display) canvas.remove(display);
  canvas.renderAll();
}

function addDisplay(canvas: Canvas): Path {
  const display = new Path([], {
    fill: "",
    stroke: "#f44afe",
    strokeWidth: 4,
    objectCaching: false,
    selectable: false,
    evented: false,
    // A recovery copy may be taken in the middle of a drag.
    excludeFromExport: true,
  });
  display.id = PATH_DISPLAY;
  canvas.add(display);
  return display;
}

function placeOn(text: TextPath, display: Path) {
  const { path } = text;
  if (path && display.path !== path.path) display._setPath(path.path);
  const { x: left, y: top } = text.getCenterPoint();
  const { angle, scaleX, scaleY } = text;
  display.set({ left, top, originX: "center", originY: "center", angle, scaleX, scaleY });
  display.setCoords();
}
