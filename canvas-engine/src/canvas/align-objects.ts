/*
 * Moves the active object to an edge or the centre of the page, or the members of a selection to
 * those of the selection's own box. Both ways get a shift from `shiftToAlign` and apply it with
 * `moveWithTiles`, which keeps pattern tiles in step. A picture and its mask are first looked up
 * as a pair, so that aligning one with the page carries the other along. The method exists on
 * canvases only after `hook` has run.
 */
import { ActiveSelection, Canvas, type FabricObject, type TCornerPoint, util } from "../model";
import { shiftToAlign } from "./alignment";

declare module "../model" {
  interface Canvas {
    /** Aligns the members of the selection with one another ("items"), or what is selected with the page. */
    setAlignObjectsActive(alignTo: string, type: string): void;
  }
}

export const AlignObjectsActiveHook = {
  // Returns the new left coordinate, not the shift. The page box can have a height of 0 because
  // horizontal centring has no vertical place and never looks at it.
  setLefCenter: (coords: TCornerPoint, width: number, topLeftX: number) => topLeftX + shiftToAlign("horizontal_center", boxOf(coords), pageBox(width, 0)).x,
  setTopCenter: (coords: TCornerPoint, height: number, topLeftY: number) => topLeftY + shiftToAlign("vertical_center", boxOf(coords), pageBox(0, height)).y,
  getAlignClipPathData,
  alignObjectsWithPage,
  alignObjectsWithItems,

  hook() {
    Canvas.prototype.setAlignObjectsActive = function (alignTo, type) {
      // The page branch fires the event itself, and only if something is active, so it returns
      // before the call below.
      if (alignTo !== "items") return alignObjectsWithPage(this, type);
      alignObjectsWithItems(this, type);
      this.fire("zun_after_align_objects", {});
    };
  },
};

const boxOf = (coords: TCornerPoint) => util.makeBoundingBoxFromPoints(Object.values(coords));

const pageBox = (width: number, height: number) => ({ left: 0, top: 0, width, height });

function alignObjectsWithPage(canvas: Canvas, type: string): void {
  const active = canvas.getActiveObject();
  if (!active) return;
  const masked = getAlignClipPathData(canvas, active);
  // The selection is swapped and restored below; the flag marks those changes for listeners that
  // heed it, and `finally` lowers it even if a step throws.
  globalThis.disableSelectionListener = true;
  try {
    if (masked) {
      // Members of a selection have coordinates relative to it. Discarding it puts them back into
      // page coordinates, which the comparison with the page box needs.
      canvas.discardActiveObject();
      canvas.setActiveObject(masked.shape);
    }
    const object = masked?.shape ?? active;
    // Only the shape is measured, and the picture takes the same shift, so their offset holds. A
    // shape 100 wide at left 50, centred on a page 1000 wide, moves by 0 - 50 + 900 × 0.5 = 400.
    const shift = shiftToAlign(type, boxOf(object.calcACoords()), pageBox(canvas.zun_canvas_width, canvas.zun_canvas_height));
    moveWithTiles(object, shift);
    masked?.picture.set({ left: masked.picture.left + shift.x, top: masked.picture.top + shift.y });
    masked?.picture.setCoords();
    canvas.fire("zun_after_align_objects", {});
    if (masked) {
      canvas.discardActiveObject();
      // The selection from before is made anew, as a group only if it had more than one member.
      const [first, ...others] = masked.selected;
      canvas.setActiveObject(others.length > 0 ? new ActiveSelection(masked.selected, { canvas }) : first);
    }
    canvas.requestRenderAll();
  } finally {
    globalThis.disableSelectionListener = false;
  }
}

function alignObjectsWithItems(canvas: Canvas, type: string): void {
  const selection = canvas.getActiveObject();
  if (!(selection instanceof ActiveSelection)) return;
  const { width, height } = selection;
  // Members are placed relative to the selection's centre, so the frame starts at minus half its
  // size. With a width of 300, a member 100 wide at left 20 aligned right moves by -150 - 20 + 200
  // = 30, and its right edge ends at 150.
  const frame = { left: -width / 2, top: -height / 2, width, height };
  for (const member of selection.getObjects()) moveWithTiles(member, shiftToAlign(type, boxOf(member.calcACoords()), frame));
  selection.setCoords();
  canvas.requestRenderAll();
}

function moveWithTiles(object: FabricObject, { x, y }: { x: number; y: number }) {
  // The pattern's tiles are prepared before the object moves and brought up to date after its new
  // coordinates are set; the move has to stay between the two calls.
  object.imagePatternBeforeUpdateMinions(object);
  object.set({ left: object.left + x, top: object.top + y });
  object.setCoords();
  object.imagePatternUpdateMinions(object);
}

interface Masked {
  shape: FabricObject;
  picture: FabricObject;
  /** What is selected again once both have moved. */
  selected: FabricObject[];
}

/** A masked picture and the shape that masks it, when the active object is one of them or both: they move as one. */
function getAlignClipPathData(canvas: Canvas, active: FabricObject): Masked | undefined {
  const selected = active instanceof ActiveSelection ? active.getObjects() : [active];
  const [first, second] = selected;
  if (selected.length === 2) {
    // Two selected objects count as a pair only if one is clipped by the other's id. Otherwise
    // they are aligned as an ordinary selection, as are three or more.
    const isMasked = selected.some(({ clipPath }) => clipPath?.id && selected.some(({ id }) => id === clipPath.id));
    return isMasked ? { shape: first, picture: second, selected } : undefined;
  }
  if (selected.length !== 1) return undefined;
  // From a picture the mask is found through the id of its clip path; from anything else, the
  // first picture in the stack clipped by that object is sought. If either half is missing, the
  // object moves alone.
  const isPicture = first.zunElementType === "image" && first.clipPath;
  const shape = isPicture ? canvas.getItem(first.clipPath?.id) : first;
  const picture = isPicture ? first : canvas.getObjects().find(({ zunElementType, clipPath }) => zunElementType === "image" && clipPath?.id && clipPath.id === first.id);
  return shape && picture ? { shape, picture, selected } : undefined;
}
