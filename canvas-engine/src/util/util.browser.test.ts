import { expect, it } from "vitest";
import { getControlIconBase, setControlIconBase } from "./control-icons";
import { mongoObjectId } from "./element-id";
import { isPicture, isSvgUrl, isText } from "./kinds";
import { shadowOffset } from "./shadow-offset";

it("element ids begin with the time and don't repeat", () => {
  const [first, second] = [mongoObjectId(), mongoObjectId()];
  expect(first).toMatch(/^[0-9a-f]{24}$/);
  expect(parseInt(first.slice(0, 8), 16)).toBeCloseTo(Date.now() / 1000, -1);
  expect(first.slice(8)).not.toBe(second.slice(8));
});

it("the folder of control icons loses its trailing slashes", () => {
  setControlIconBase("wenu://app/icons//");
  expect(getControlIconBase()).toBe("wenu://app/icons");
});

it.each([
  [{ x: 3 }, { x: 3, y: 0 }],
  [{ x: "3" }, { x: 0, y: 0 }],
  [{ angle: 90, distance: 10 }, { x: 0, y: 10 }],
  [{ angle: 45, distance: 10 }, { x: 7, y: 7 }],
  [{ angle: 180, distance: 4 }, { x: -4, y: 0 }],
])("a shadow with %j stands at %j", (layer, offset) => expect(shadowOffset(layer)).toEqual(offset));

it("kinds are told apart", () => {
  expect(isText({ type: "group", zunElementType: "text" })).toBe(true);
  expect(isText(null)).toBe(false);
  expect(isPicture({ type: "image", videoSrc: "clip.mp4" })).toBe(false);
  expect(isPicture({ type: "group", zunElementType: "shape" })).toBe(true);
  expect(isPicture({ type: "group", zunElementType: "group" })).toBe(false);
});

it.each([
  ["a/b.SVG", true],
  ["a.svg?x=1", true],
  ["a.svg#part", true],
  ["data:image/svg+xml,<svg/>", true],
  ["a.svgz", false],
  ["a.svg/b.png", false],
])("%s is an SVG address: %s", (url, expected) => expect(isSvgUrl(url)).toBe(expected));
