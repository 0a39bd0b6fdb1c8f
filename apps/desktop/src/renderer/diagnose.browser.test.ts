import { expect, test } from "vitest";
import { diagSvg, klassProbe } from "./diagnose";
import { drawPage } from "./svg/testing";

test("a fill that is a bare record, and kinds without a class, are found", async () => {
  const canvas = await drawPage([{ type: "rect", left: 0, top: 0, width: 9, height: 9, fill: "#ff0000" }]);
  expect(diagSvg()).toEqual({ bad: [], err: null });
  Object.assign(canvas.item(0), { fill: { type: "linear", name: "plain" } });
  expect(diagSvg()).toMatchObject({ bad: [{ ctor: "Object", type: "linear", hasToLive: false, name: "plain", keys: ["type", "name"] }], err: null });
  expect(klassProbe(["curvedText", "nothing such"])).toEqual({ curvedText: "function", "nothing such": "undefined" });
});
