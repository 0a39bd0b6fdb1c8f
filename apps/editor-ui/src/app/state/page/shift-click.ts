import { model } from "@wenucraft/canvas-engine";
import type { PageCanvas } from "../editing/editing";
import { isBeingTyped } from "../editing/texts";
import { withMasks } from "../operations/pictures/masks";

type Target = ReturnType<PageCanvas["findTarget"]>["target"];
type Choosing = Record<"handleMultiSelection" | "_shouldClearSelection", (event: MouseEvent, target: Target) => boolean>;

/**
 * With Shift, a click means what is seen there: what lies on top, where the object model would look among the chosen ones first,
 * and a masked picture with its mask, which it would leave when several are moved, lined up or grouped.
 * One that misses keeps what was chosen before.
 */
export function meanWhatIsSeenWithShift(canvas: PageCanvas): void {
  const choosing = canvas as unknown as Choosing;
  const choose = choosing.handleMultiSelection;
  let hasChosen = false;
  choosing.handleMultiSelection = function (event, target) {
    const { currentTarget } = canvas.findTarget(event);
    const before = canvas.getActiveObjects();
    hasChosen = choose.call(this, event, currentTarget?.selectable ? currentTarget : target);
    if (!hasChosen) return false;
    const page = canvas.getObjects();
    const chosen = canvas.getActiveObjects();
    const letGo = withMasks(before.filter((object) => !chosen.includes(object)), page);
    const whole = withMasks(chosen, page).filter((object) => !letGo.includes(object));
    if (whole.length === chosen.length) return true;
    canvas.discardActiveObject(event);
    if (whole.length > 0) canvas.setActiveObject(whole.length === 1 ? whole[0] : new model.ActiveSelection(whole, { canvas }), event);
    return true;
  };
  // The frame around all that are chosen now may have a handle there, which nobody meant to pull.
  canvas.on("mouse:down", ({ e }) => {
    if (hasChosen && canvas._currentTransform) canvas.endCurrentTransform(e);
  });
  const letsGo = choosing._shouldClearSelection;
  choosing._shouldClearSelection = function (event, target) {
    const misses = event.shiftKey && !target && !isBeingTyped(canvas.getActiveObject());
    return !misses && letsGo.call(this, event, target);
  };
}
