import { expect, it } from "vitest";
import { canvasOf } from "../../util/surface";
import { colorAt, pageOf } from "../testing";
import { Sprite } from "./sprite";

/** Frames of 10 x 10 in these colours; the last is only half there. */
function strip(...colors: string[]) {
  const [canvas, ctx] = canvasOf(colors.length * 10 - 5, 10);
  colors.forEach((color, i) => {
    ctx.fillStyle = color;
    ctx.fillRect(i * 10, 0, 10, 10);
  });
  return canvas;
}

it("shows the frame of each moment, and after its end the last one", () => {
  const sprite = new Sprite(strip("#ff0000", "#00ff00", "#0000ff"), { left: 5, top: 5, spriteWidth: 10, spriteHeight: 10, frameTime: 30 });
  const page = pageOf(20, 20, sprite);
  const shownAt = (second: number) => {
    sprite.showAt(second);
    page.renderAll();
    return [colorAt(page, 7, 10), colorAt(page, 13, 10)].map(([r, g, b, a]) => (a ? "rgb"[[r, g, b].indexOf(255)] : "-")).join("");
  };
  expect([0, 0.029, 0.03, 0.06, sprite.length, 0].map(shownAt)).toEqual(["rr", "rr", "gg", "b-", "b-", "rr"]);
});
