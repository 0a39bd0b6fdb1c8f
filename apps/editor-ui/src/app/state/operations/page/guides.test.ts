import { expect, test } from "vitest";
import { nearest } from "./guides";

test.each([
  ["the closer of two points", [95, 203], [100, 200], -3],
  ["the first of equals", [96, 204], [100, 200], 4],
  ["none out of reach", [93, 150], [100], 0],
])("catches %s", (_case, points, guides, way) => {
  expect(nearest(points, guides, 6)).toBe(way);
});
