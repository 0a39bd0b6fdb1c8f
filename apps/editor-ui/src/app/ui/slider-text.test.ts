import { expect, test } from "vitest";
import { shownValue, typedValue } from "./slider-text";

test.each([
  ["a fraction as a percentage", 0.4, 100, 0, "40"],
  ["a whole number from a finer one", 12.5, 1, 0, "13"],
  ["halves upward, below zero too", -2.5, 1, 0, "-2"],
  ["two places without trailing zeros", 1.5, 1, 2, "1.5"],
])("the box shows %s", (_, value, scale, decimals, shown) => {
  expect(shownValue(value, scale, decimals)).toBe(shown);
});

test.each([
  ["40", 0.4],
  ["900", 1],
  ["-3", 0],
  [" 1,5 ", 0.015],
  ["", null],
  ["abc", null],
  ["1e999", null],
])("%j typed into a percentage box gives %j", (text, value) => {
  expect(typedValue(text, 100, 0, 1)).toBe(value);
});

test.each([
  ["270", -180, 180, -90],
  ["-200", -180, 180, 160],
  ["-45", 0, 360, 315],
  ["180", -180, 180, 180],
  ["270", -60, 60, 60],
])("%s° typed where angles go from %i° to %i° gives %i°", (text, least, most, angle) => {
  expect(typedValue(text, 1, least, most, "°")).toBe(angle);
});
