import { expect, test } from "vitest";
import { polygon, star, sun } from "./outlines";
import { SHAPE_GROUPS } from "./shape-library";

test("the library's shapes can be told apart and drawn", () => {
  const shapes = SHAPE_GROUPS.flatMap((group) => group.shapes);
  expect(SHAPE_GROUPS.map(({ name, shapes }) => `${name} ${shapes.length}`)).toEqual(["Basic 7", "Polygons 6", "Symbols 9", "Curves & circular 8", "Badges & labels 6", "Objects 9"]);
  expect(new Set(shapes.map(({ id }) => id)).size).toBe(45);
  expect(new Set(shapes.map(({ name }) => name)).size).toBe(45);
  for (const path of shapes.flatMap(({ d, faces = [] }) => [d, ...faces])) expect(path).toMatch(/^M [-\d. a-zA-Z]{10,}Z$/);
});

test("regular outlines begin at the top and carry two decimals at most", () => {
  expect(polygon(3)).toBe("M 50 2 L 91.57 74 L 8.43 74 Z");
  expect(star(5).split(" L ")).toHaveLength(10);
  expect(star(5)).toMatch(/^M 50 2 L /);
  expect(sun().split("M ")[2]).toMatch(/L 98 50 L/);
  expect(sun() + star(12, 0.82)).not.toMatch(/\.\d{3}|\.\d?0\b/);
});
