import { model } from "@wenucraft/canvas-engine";
import { expect, test } from "vitest";
import { SHAPE_GROUPS } from "./shape-library";

test("no shape reaches out of its box, where it would be cut", () => {
  const outside = SHAPE_GROUPS.flatMap(({ shapes }) => shapes).filter(({ d, faces = [] }) =>
    [d, ...faces].some((path) => {
      const { left, top, width, height } = new model.Path(path, { strokeWidth: 0 }).getBoundingRect();
      return Math.min(left, top) < -0.1 || Math.max(left + width, top + height) > 100.1;
    }));
  expect(outside.map(({ name }) => name)).toEqual([]);
});
