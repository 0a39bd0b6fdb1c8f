import { canvasOf } from "@wenucraft/canvas-engine";
import { expect, test, vi } from "vitest";
import { inOnePiece } from "./driver-restarts";

test.each([
  ["once is made anew", 1, 2],
  ["again and again ends with a word about it", Infinity, "The graphics driver keeps restarting."],
])("a film during which a graphics driver restarts %s", async (_, restarts, expected) => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const [surface] = canvasOf(1, 1);
  let films = 0;
  const film = inOnePiece(async () => {
    films += 1;
    if (films <= restarts) surface.dispatchEvent(new Event("contextlost"));
    return films;
  });
  if (typeof expected === "number") expect(await film).toBe(expected);
  else await expect(film).rejects.toThrow(expected);
});
