import { expect, test } from "vitest";
import { placeAfterDrop } from "./place-after-drop";

test("an element lands directly in front of the one it is dropped above, directly behind the one it is dropped below", () => {
  for (const [dragged, target] of [[0, 3], [3, 0], [1, 2], [2, 1], [0, 1]] as const) {
    for (const above of [true, false]) {
      const stack = ["a", "b", "c", "d"];
      const [moving, other] = [stack[dragged]!, stack[target]!];
      stack.splice(dragged, 1);
      stack.splice(placeAfterDrop(dragged, target, above), 0, moving);
      expect(stack.indexOf(moving) - stack.indexOf(other), `${moving} ${above ? "above" : "below"} ${other}`).toBe(above ? 1 : -1);
    }
  }
});
