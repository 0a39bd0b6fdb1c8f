import type { PageCanvas } from "../editing/editing";

type Choosing = { handleMultiSelection(event: MouseEvent, target: ReturnType<PageCanvas["findTarget"]>["target"]): boolean };

/** With Shift, a click means what lies on top: once several are chosen, the object model would look among those first. */
export function meanTopmostWithShift(canvas: PageCanvas): void {
  const choosing = canvas as unknown as Choosing;
  const choose = choosing.handleMultiSelection;
  choosing.handleMultiSelection = function (event, target) {
    const { currentTarget } = canvas.findTarget(event);
    return choose.call(this, event, currentTarget?.selectable ? currentTarget : target);
  };
}
