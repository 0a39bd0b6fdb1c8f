import { expect, test } from "vitest";
import { dropPlace } from "./drop-place";

const PAGE = { width: 500, height: 700 };

test.each([
  ["on the page", { x: 100, y: 60 }, { x: 100, y: 60 }],
  ["beside it", { x: -40, y: 300 }, { x: 0, y: 300 }],
  ["beyond its corner", { x: 900, y: 702 }, { x: 500, y: 700 }],
  ["near its lower edge", { x: 250, y: 690 }, { x: 250, y: 690 }],
  ["on a square one", { x: 250, y: 250 }, { x: 250, y: 250 }, 500],
])("forty pictures dropped %s begin at its nearest point, and none hides another or leaves the page", (_, at, first, height = PAGE.height) => {
  const places = Array.from({ length: 40 }, (_, n) => dropPlace(at, { ...PAGE, height }, n));
  expect(places[0]).toEqual(first);
  expect(places.filter(({ x, y }) => x < 0 || x > 500 || y < 0 || y > height)).toEqual([]);
  expect(new Set(places.map(({ x, y }) => `${x} ${y}`)).size).toBe(40);
});

test("the next picture lies a step right and below", () => {
  expect(dropPlace({ x: 100, y: 60 }, PAGE, 1)).toEqual({ x: 124, y: 84 });
});
