import type { DesignPage } from "@wenucraft/design-format";
import { compare, type Figure } from "../../../canvas-engine/bench/parts/measure";
import { mixed } from "../../../canvas-engine/bench/parts/pages";
import { openDesign } from "../src/app/state/testing";

/** Asked for whenever an element of a video is selected. */
export async function bench(): Promise<Figure[]> {
  const { bridge, canvas } = await openDesign([{ elements: mixed(300) as DesignPage["elements"], effect: "effect1" }]);
  bridge.selectLayer("object-150");
  const ratio = await compare(
    () => {
      if (!bridge.automaticTiming("effect1", 3)) throw new Error("The element has no time.");
    },
    () => canvas.toJSON(),
    100,
  );
  return [{ name: "the automatic timing of one of 300 elements, to serialising their page", limit: 0.15, ratio }];
}
