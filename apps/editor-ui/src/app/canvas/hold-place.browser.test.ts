import { expect, it } from "vitest";
import { HeldPlace } from "./hold-place";

it("what somebody zooms to is under the pointer in the end, though the page was seen whole at first, and the hand isn't quite still", () => {
  document.body.innerHTML = `<div style="width: 400px; height: 400px; overflow: auto; display: flex">
    <div style="margin: auto; flex: none; position: relative; width: 300px; height: 150px"><i style="position: absolute; left: 20%; top: 20%"></i></div></div>`;
  const board = document.querySelector("div")!;
  const page = board.querySelector("div")!;
  const spot = () => board.querySelector("i")!.getBoundingClientRect();
  const { x, y } = spot();
  const place = new HeldPlace();
  for (const [step, width] of [450, 700, 1100, 2400].entries()) {
    const putBack = place.hold(board, page, x + (step % 2), y);
    Object.assign(page.style, { width: `${width}px`, height: `${width / 2}px` });
    putBack();
  }
  expect(Math.hypot(spot().x - x, spot().y - y)).toBeLessThan(2);
});
