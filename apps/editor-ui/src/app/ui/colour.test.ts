import { expect, test } from "vitest";
import { hex } from "./colour";

test.each([
  [" #ABC ", "#aabbcc"],
  ["#12AB34", "#12ab34"],
  ["rgb(300, 20, 5)", "#ff1405"],
  ["rgb(300 20 5)", "#ff1405"],
  ["rgba(255,0,0,0.5)", "#ff0000"],
  ["rgba(255, 0, 0, 0)", null],
  ["#abcd", null],
  ["rgb(10%, 20%, 30%)", null],
  ["red", null],
  [{ type: "linear" }, null],
])("%j reads as %j", (value, colour) => {
  expect(hex(value)).toBe(colour);
});
