import { model } from "@wenucraft/canvas-engine";
import { expect, test } from "vitest";
import { redrawn } from "./photo";

test("a picture that no drawing surface holds is redrawn smaller, in its proportions", async () => {
  const drawing = '<svg xmlns="http://www.w3.org/2000/svg" width="60000" height="6000"><rect width="100%" height="100%" fill="teal"/></svg>';
  const { width, height } = await model.util.loadImage(await redrawn(`data:image/svg+xml,${encodeURIComponent(drawing)}`, false));
  expect(width).toBeGreaterThan(50_000);
  expect(width / height).toBeCloseTo(10, 2);
});
